#pragma once

#include <QString>
#include <array>
#include <optional>

// The text cipher and the base-62 numbers that apps and servers share.
class Cipher {
public:
    explicit Cipher(const QString& order);

    // Texts of chats: each unit is a group that marks its own width.
    QString crypt(const QString& text, const QString& key) const;
    QString decrypt(const QString& cipher, const QString& key) const;
    bool isCipher(const QString& text) const;
    // A text behind a PIN: AES under the PIN, then the chat's cipher.
    QString lock(const QString& text, const QString& pin, const QString& key) const;

    // The body of a request: a key of 32 characters, then two symbols for each unit. Nothing when damaged.
    std::optional<QString> openRequest(const QString& body) const;

    QString numeral(qint64 number) const;
    std::optional<qint64> number(QStringView numeral) const;

private:
    QString m_order;
    std::array<int, 128> m_values;

    static qsizetype width(QChar mark);
};
