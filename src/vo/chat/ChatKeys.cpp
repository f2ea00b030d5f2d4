#include "vo/chat/ChatKeys.h"

#include "sys/crypter/Crypter.h"

void ChatKeys::updateSecurityKey(const QString& key)
{
    m_securityKey = key;
    m_chatSecurityKey = key.left(TEXT_KEY_LENGTH);
    if (key.isNull()) {
        m_imageKey.clear();
        m_unreadImageKey = QString();
    } else if (key.size() > TEXT_KEY_LENGTH) {
        m_unreadImageKey = key;
    }
}

const std::vector<int>& ChatKeys::imageKey() const
{
    if (const QString key = std::exchange(m_unreadImageKey, {}); !key.isNull())
        m_imageKey = Crypter::parseImageKey(key);
    return m_imageKey;
}
