#pragma once

#include "platform/PicturePicker.h"
#include "platform/simulator/PhoneSide.h"

class PhoneCall;
class SoundRecorder;

// The app's own code on an Android phone, played.
class AndroidPhone : public PhoneSide {
public:
    static constexpr const char* id = "com.morvane.morvaneextension.Extension";

    bool receiveSms(const QString& text) override;

protected:
    void construct() override;

private:
    void pick(const QString& code, PicturePicker::Source source, bool includeVideo);
    void onPicked(const QString& code, const QString& path);
    void setUpCalls();
    void saveVideo(const QString& url, const QString& name);

    QString m_picked {}; // JSON
    std::shared_ptr<PhoneCall> m_call {};
    bool m_isTalking = false;
    bool m_hearsOther = false; // the other phone's message has come
    std::shared_ptr<SoundRecorder> m_recorder {};
};
