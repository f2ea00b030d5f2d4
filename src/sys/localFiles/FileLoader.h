#pragma once

#include "platform/Callback.h"
#include "sys/localFiles/LoadFileData.h"

// Fetches one file of the server after another.
class FileLoader : public Object {
public:
    using OnReport = Callback<LoadFileData, std::shared_ptr<FileLoader>>;
    explicit FileLoader(const OnReport& callback)
        : m_callback(callback)
    {
    }

    // Besides the size (0 = unknown), the progress and LOAD_ERROR (the server refused) of LocalFileStatus
    static constexpr const char* COMPLETE = "complete";
    static constexpr const char* LOAD_IO_ERROR = "loadIoError";

    // Throws while another file is under way. One of more than `largest` bytes fails; 0 = any.
    void loadRemoteFile(const QString& fileId, const QString& fileName, qint64 largest = 0);
    void cancelLoad(); // no report follows
    void dispose();

    const QString& fileId() const { return m_fileId; }
    const QString& getFileName() const { return m_fileName; }

private:
    void onProgress(qint64 loaded, qint64 total);
    void report(const char* status, int progress = 0, const QByteArray& data = {});

    OnReport m_callback;
    QString m_fileId {};
    QString m_fileName {};
    quint64 m_request = 0;
    bool m_sizeKnown = false;
};
