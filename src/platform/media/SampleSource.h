#pragma once

#include <QIODevice>

#include <functional>

// Lets a loudspeaker read from a function.
class SampleSource : public QIODevice {
public:
    using Read = std::function<qint64(char* to, qint64 most)>;

    explicit SampleSource(const Read& read)
        : m_read(read)
    {
        open(QIODevice::ReadOnly | QIODevice::Unbuffered);
    }

    bool isSequential() const override { return true; }
    // Some loudspeakers read nothing from a source that has nothing waiting.
    qint64 bytesAvailable() const override { return 1 << 16; }

protected:
    qint64 readData(char* to, qint64 most) override { return m_read(to, most); }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    Read m_read;
};
