#pragma once

// Nobody tells when a friend has a new name or picture. So the server is asked for those whom the user sees: contacts,
// partners of private chats, and the members of the open chat. It sends who has changed.
void renewProfiles();
