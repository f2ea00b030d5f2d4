#pragma once

#include <QEventPoint>
#include <QImage>
#include <QJsonArray>
#include <QTimer>

#include <vector>

class QPointingDevice;
class QWebEngineView;
class Wire;

// What the user sees of the page and of the menus and questions over it, and the finger and keys that reach them.
class Screen : public QObject {
public:
    Screen(QWebEngineView& view, Wire& wire);

    void resize(QSize size, double zoom);
    void touch(QEventPoint::State state, QPoint point);
    void turnWheel(QPointF point, double lines);
    struct Key {
        int code = 0;
        Qt::KeyboardModifiers modifiers {};
        QString text {};
        QString clipboard {}; // what it pastes
    };
    void type(const Key& key);

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void strikeKeys();
    void tellCopied();
    void sendPicture();
    QImage picture() const;
    // Where a menu or a question stands on the page: wholly on it, if it can.
    QPoint placeOf(const QWidget& window) const;
    void readTexts();
    void sendTexts(const QJsonArray& texts);

    QWebEngineView& m_view;
    Wire& m_wire;
    QPointingDevice* m_finger;
    QTimer m_pictureTimer {};
    QTimer m_textTimer {};
    QTimer m_keyTimer {};
    std::vector<Key> m_keys {};
    QImage m_sent {};
    QJsonArray m_sentTexts {};
    bool m_isTyping = false;
    bool m_isClipboardOfApp = false;
};
