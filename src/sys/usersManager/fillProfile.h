#pragma once

class QJsonObject;
class UserVO;

// A whole profile from the server. Who is in jail or protected by now is told as if it had just happened: it may have,
// while there was no connection.
void fillProfile(UserVO& user, const QJsonObject& profile);
