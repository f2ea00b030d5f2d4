#pragma once

#include "Damage.h"
#include "media/MediaLine.h"

#include <QObject>
#include <list>
#include <map>
#include <optional>

// Who publishes and who plays. It lives on a thread of its own, since its lines wait for slow partners.
class MediaRelay : public QObject {
public:
    void take(int socket);
    void mirror(const QString& name, const QString& source);
    void damage(quint32 seed);
    void cut(); // all lines

private:
    struct Player {
        MediaLine* line = nullptr;
        int stream = 0;
        bool hasPicture = false; // pictures make sense from a key picture on
    };
    struct Channel {
        MediaLine* publisher = nullptr;
        int stream = 0;
        MediaPacket pictureHead {};
        std::list<Player> players {};
    };

    void onCommand(MediaLine& line, const MediaCommand& command);
    void onMedia(MediaLine& line, const MediaPacket& packet);
    void pass(Channel& channel, Player& player, const MediaPacket& packet);
    void publish(MediaLine& line, const MediaCommand& command);
    void play(MediaLine& line, const MediaCommand& command);
    void leave(const MediaLine& line, int stream); // 0 = all of the line's

    std::list<std::unique_ptr<MediaLine>> m_lines {};
    std::map<QString, Channel> m_channels {};
    std::map<QString, QString> m_mirrors {};
    std::optional<Damage> m_dice {}; // of broken lines
};
