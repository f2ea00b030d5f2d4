/*
 * Passes media from publishers to players, who meet in a channel by name. Lines made in take
 * report back with themselves as first argument; commands change m_channels, and media goes
 * through onMedia and pass to the channel's players. Channels hold bare pointers to the lines in
 * m_lines, so a line must be out of all channels before it is destroyed.
 */
#include "media/MediaRelay.h"

#include "Log.h"

#include <algorithm>

void MediaRelay::take(int socket)
{
    // The empty place comes first, because the callbacks need its iterator. In a list it stays
    // valid while other lines come and go.
    const auto own = m_lines.emplace(m_lines.end());
    *own = std::make_unique<MediaLine>(socket,
        MediaLine::Events {.onCommand = [this, own](const MediaCommand& command) { onCommand(**own, command); },
            .onMedia = [this, own](const MediaPacket& packet) { onMedia(**own, packet); },
            .onEnd =
                [this, own] {
                    // Leaves at once, so that nothing more is sent to this line while it waits for
                    // its removal.
                    leave(**own, 0);
                    // It is at work right now.
                    QMetaObject::invokeMethod(
                        this,
                        [this, line = own->get()] {
                            // Searched by pointer and not by the iterator: cut may have emptied
                            // the list before this queued call runs, and then nothing is found.
                            m_lines.remove_if([line](const auto& one) { return one.get() == line; });
                        },
                        Qt::QueuedConnection);
                }});
}

// Other commands are passed over without an answer.
void MediaRelay::onCommand(MediaLine& line, const MediaCommand& command)
{
    if (command.name == "connect")
        line.answerConnect(command);
    else if (command.name == "createStream")
        line.answerStream(command);
    else if (command.name == "publish")
        publish(line, command);
    else if (command.name == "play")
        play(line, command);
    else if (command.name == "deleteStream")
        leave(line, int(command.number));
}

void MediaRelay::publish(MediaLine& line, const MediaCommand& command)
{
    // Makes the channel if nobody has played it yet. A name has one publisher at a time: a second
    // one is told BadName and the first goes on.
    Channel& channel = m_channels[command.text];
    if (channel.publisher)
        return line.tell(command.stream, "NetStream.Publish.BadName");
    Log::note("media: " + command.text + " is published");
    channel.publisher = &line;
    channel.stream = command.stream;
    line.tell(command.stream, "NetStream.Publish.Start");
    // Those who began to play before there was a publisher have waited in the channel.
    for (const Player& player : channel.players)
        player.line->tell(player.stream, "NetStream.Play.PublishNotify");
}

void MediaRelay::play(MediaLine& line, const MediaCommand& command)
{
    Log::note("media: " + command.text + " is played");
    // Looked up one step deep. If a is mirrored to b, whoever plays a is entered in channel b,
    // while a publisher of a still gets channel a.
    const auto source = m_mirrors.find(command.text);
    m_channels[source == m_mirrors.end() ? command.text : source->second].players.push_back(
        {.line = &line, .stream = command.stream});
    line.tell(command.stream, "NetStream.Play.Reset");
    line.tell(command.stream, "NetStream.Play.Start");
}

void MediaRelay::mirror(const QString& name, const QString& source)
{
    m_mirrors[name] = source;
    // New players are led over by play; those who play the name already are moved here. The check
    // keeps a name that nobody uses from getting an empty channel.
    if (m_channels.contains(name))
        m_channels[source].players.splice(m_channels[source].players.end(), m_channels[name].players);
}

void MediaRelay::damage(quint32 seed)
{
    m_dice.reset();
    if (seed != 0)
        m_dice.emplace(seed);
}

void MediaRelay::cut()
{
    // Channels first, since they point to the lines.
    m_channels.clear();
    m_lines.clear();
}

void MediaRelay::onMedia(MediaLine& line, const MediaPacket& packet)
{
    // Line and stream together name the channel, as one line may publish several streams. Media
    // from a publisher who was refused finds none and is dropped.
    const auto found = std::ranges::find_if(m_channels,
        [&](const auto& entry) { return entry.second.publisher == &line && entry.second.stream == packet.stream; });
    if (found == m_channels.end())
        return;
    Channel& channel = found->second;
    // Kept for players who come later and have missed it.
    if (packet.isPictureHead())
        channel.pictureHead = packet;
    for (Player& player : channel.players)
        pass(channel, player, packet);
}

void MediaRelay::pass(Channel& channel, Player& player, const MediaPacket& packet)
{
    // Takes a copy, because stream number and damage differ from player to player and the kept
    // head must stay whole.
    const auto send = [this, &player](MediaPacket copy) {
        copy.stream = player.stream;
        if (m_dice)
            copy.body = m_dice->of(copy.body);
        player.line->send(copy);
    };
    // Who joins in the middle gets sound at once, but no pictures until the next key picture.
    // Before that one goes the kept head, without which it cannot be decoded. If the packet is a
    // head itself, it is not sent twice.
    if (packet.isPicture() && !player.hasPicture) {
        if (!packet.isKeyPicture())
            return;
        if (!packet.isPictureHead())
            send(channel.pictureHead);
        player.hasPicture = true;
    }
    send(packet);
}

void MediaRelay::leave(const MediaLine& line, int stream)
{
    const auto isLeft
        = [&](const MediaLine* who, int which) { return who == &line && (stream == 0 || stream == which); };
    for (auto& [name, channel] : m_channels) {
        // Before the players are told below, so that a line that is leaving gets no message.
        std::erase_if(channel.players, [&](const Player& player) { return isLeft(player.line, player.stream); });
        if (!isLeft(channel.publisher, channel.stream))
            continue;
        Log::note("media: " + name + " has ended");
        channel.publisher = nullptr;
        channel.pictureHead = {};
        // The players stay and wait for the next publisher. His pictures must begin with a head
        // and a key picture again, hence the reset.
        for (Player& player : channel.players) {
            player.hasPicture = false;
            player.line->tell(player.stream, "NetStream.Play.UnpublishNotify");
        }
    }
    // After the loop, since erasing inside it would spoil its iterator.
    std::erase_if(
        m_channels, [](const auto& entry) { return !entry.second.publisher && entry.second.players.empty(); });
}
