#pragma once

#include "screens/chat/ChannelFormScreen.h"
#include "vo/chat/ChatSettingsRemote.h"

class MultiSelector;
class StepButtons;

// Where a user describes his new channel and starts it. The form keeps its values until it is closed.
class ChannelCreateSettingsScreen : public ChannelFormScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void clearView() override;
    void dispose() override;

protected:
    void createView() override;
    void drawView() override;
    void layOut() override;
    void sizePanel(ScrollPanel& panel, int height) override;
    void updateActivity(bool isOn) override;
    QString description() const override { return m_description; }
    void onDescription(const QString& text) override { m_description = text; }
    QString mode() const override { return m_mode; }
    void onMode(const QString& mode) override;

private:
    std::shared_ptr<MultiSelector> addChips(const QString& heading);
    void onCategories();
    void proceed();
    void onStarted(bool success);

    QString m_description = "";
    QString m_mode = QString::fromLatin1(ChatSettingsRemote::MODE_ALL);
    std::shared_ptr<MultiSelector> m_categories {};
    std::shared_ptr<MultiSelector> m_languages {};
    std::shared_ptr<StepButtons> m_buttons {};
};
