#pragma once

#include "sys/contentProvider/IContentProvider.h"

#include <QJsonArray>

class UserVO;
struct PHPRespond;

// A user's pictures in the trading community: those known from before at once, those of the server for the next time,
// or the server's when none are known.
class OrbifynImagesListContentProvider : public IContentProvider {
public:
    void setData(const std::shared_ptr<Object>& user) override; // a UserVO with a community id
    Signal<>& S_COMPLETE() override { return m_complete; }
    Signal<>& S_ERROR() override { return m_error; }
    Images getResult() const override { return m_result; }
    void execute() override;
    void dispose() override;

private:
    void onStored(const QJsonValue& value, bool error);
    void askServer();
    void onServerResponse(const PHPRespond& reply);
    void take(const QJsonArray& images);
    QString storeKey() const;

    std::shared_ptr<UserVO> m_user {}; // null without a community id, and once disposed
    Images m_result {};
    bool m_hasStored = false;
    Signal<> m_complete {"OrbifynImagesListContentProvider.S_COMPLETE"};
    Signal<> m_error {"OrbifynImagesListContentProvider.S_ERROR"};
};
