#pragma once

#include "data/screenAction/ScreenAction.h"

// Opens a user's profile in the trading community: in its own app, or on its web page where that is missing.
class OpenOrbifynProfileAction : public ScreenAction {
public:
    explicit OpenOrbifynProfileAction(const QString& nickname)
        : m_nickname(nickname)
    {
        setIconClass(IconId::IconPerson);
    }
    void execute() override;
    static QString webPage(const QString& nickname);

private:
    const QString m_nickname;
};
