#pragma once

#include "data/RemoteFileData.h"
#include "data/screenAction/IAction.h"

// Sends a whole file to the server, once. The success action gets the record of the remote file as its data,
// the other one the reason as a TextValue; neither runs once the session has ended.
class DocumentUploader : public Object {
public:
    DocumentUploader(std::shared_ptr<RemoteFileData> remoteFile, std::shared_ptr<IAction> success,
        std::shared_ptr<IAction> fail = {});

    static constexpr const char* FILE_NOT_FOUND = "fileNotFound";
    static constexpr const char* SERVER_RESPONSE_WRONG_FORMAT = "serverResponseWrongFormat";
    static constexpr const char* SERVER_RESPONSE_MISS_ARGUMENT = "serverResponseMissArgument";
    static constexpr const char* NETWORK_ERROR = "networkError";

    // A path or a file URL, and the address with its query.
    void start(const QString& path, const QString& address);
    static QString localPath(const QString& pathOrUrl);

private:
    void onReply(const QString& text);
    void finish(const std::shared_ptr<IAction>& action, const std::shared_ptr<Object>& data);
    void fail(const char* reason);

    std::shared_ptr<RemoteFileData> m_remoteFile;
    std::shared_ptr<IAction> m_success;
    std::shared_ptr<IAction> m_fail;
    bool m_started = false;
};
