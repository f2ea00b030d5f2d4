#pragma once

#include "platform/Sprite.h"
#include "platform/Timer.h"

#include <QSize>

class Pixels;
class QJsonObject;
class SoundRecorder;
class TextField;

// The view in which an iPhone's user writes chat messages: the phone's own, above everything that the app draws.
class InputView : public Sprite {
public:
    // Code and level of a status event.
    Callback<QString, QString> onEvent {};

    void show(const QString& placeholder);
    void hide();
    bool isShown() const { return parent() != nullptr; }

    QString text() const;
    void setText(const QString& text);
    void edit(const QString& text); // with the keyboard open
    void setAttachable(bool attachable);
    void setPayable(bool payable);
    // It grows with its text, and no higher than this.
    void setHighestY(double y);
    void setVeil(Rgb colour, double alpha); // alpha 0 takes it away

    static int usualHeight();
    std::shared_ptr<Pixels> picture();
    std::shared_ptr<Pixels> pictureWith(const QString& placeholder);

protected:
    void construct() override;

private:
    void layOut();
    int ownHeight() const;
    int roomBelow() const;
    void follow();
    void grow();
    void tell(const char* code, const QJsonObject& level);
    void onPress(PointerEvent& event);
    void onTyped();
    void send();
    void toggleMenu();
    void attach(const QString& level);
    void chooseSticker();
    void chooseVideo();
    void toggleVoice();
    void sendVoice();

    std::shared_ptr<TextField> m_placeholder {};
    std::shared_ptr<TextField> m_field {};
    std::shared_ptr<TextField> m_attach {};
    std::shared_ptr<TextField> m_stickers {};
    std::shared_ptr<TextField> m_voice {};
    std::shared_ptr<TextField> m_send {};
    std::shared_ptr<Sprite> m_menu {};
    std::shared_ptr<Sprite> m_veil {};
    std::shared_ptr<SoundRecorder> m_recorder {};
    QString m_voiceFile {};
    qint64 m_voiceStart = 0;
    bool m_isPayable = true;
    double m_highestY = 0;
    int m_height = 0;
    int m_keyboard = 0; // its height
    QSize m_stageSize {};
    Timer m_following {1, true}; // at each tick: the app keeps the stage's frame event to itself
};
