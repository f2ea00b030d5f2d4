#pragma once

#include "platform/Object.h"

#include <QString>

class Microphone;

// Records from its making to its end, which writes the file.
class SoundRecorder : public Object {
public:
    explicit SoundRecorder(QString path);
    ~SoundRecorder() override;

protected:
    void construct() override;

private:
    QString m_path;
    std::shared_ptr<QByteArray> m_samples = std::make_shared<QByteArray>(); // the sound thread's
    std::shared_ptr<Microphone> m_microphone;
};
