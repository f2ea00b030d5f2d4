#pragma once

#include "platform/Sprite.h"

class TextField;

// A transfer that waits until the recipient enters a code which the sender has given him: the block of a form that
// switches this on, takes the code twice and checks it before the money leaves.
class SendMoneySecureCodeItem : public Sprite {
public:
    // Told when the height may be another one.
    explicit SendMoneySecureCodeItem(const Callback<>& callbackFunc);
    ~SendMoneySecureCodeItem() override;

    // Tells the user what is wrong with the code, and gives it back; "" when the transfer may go on.
    QString compareEnterAndRepeatSC();
    const QString& code() const { return m_code; } // that was accepted, "" for an unprotected transfer

    void drawView(int width);
    void drawViewLang(); // protection is off then
    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    class Face;
    enum Entry { First, Repetition };

    void setON(bool isON);
    void onTopTap();
    void onShowPassTap();
    void enter(Entry entry);
    void enterFirst() { enter(First); }
    void enterRepetition() { enter(Repetition); }
    void onEntered(Entry entry, int button, const QString& text);
    void onChanged();
    void draw();
    void drawTop();
    void drawEntry(Entry entry);
    void updateInput();
    bool matches() const;

    Callback<> m_callbackFunc;
    std::shared_ptr<Face> m_top {}; // title, state and switch
    std::shared_ptr<TextField> m_explanation {};
    std::shared_ptr<Face> m_entries[2] {};
    std::shared_ptr<Face> m_showPass {};
    QString m_texts[2] {QStringLiteral(""), QStringLiteral("")};
    QString m_code = QStringLiteral("");
    int m_width = 0;
    bool m_isON = false;
    bool m_isShowPass = false;
    bool m_isActive = false;
    bool m_isDisposed = false;
};
