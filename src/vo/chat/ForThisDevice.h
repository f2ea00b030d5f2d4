#pragma once

class ChatMessageVO;
class ChatVO;

// What a message with the mark of this device is: a notice, which stays and is never sent, or the place of a video,
// which goes when nobody sends that any more. What can't be read stays.
enum class ForThisDevice { No, Notice, Video };

ForThisDevice forThisDevice(ChatMessageVO& message, const ChatVO& chat);
