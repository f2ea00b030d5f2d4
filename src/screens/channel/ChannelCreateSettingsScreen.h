#pragma once

#include "screens/chat/ChannelFormScreen.h"
#include "vo/chat/ChatSettingsRemote.h"

class MultiSelector;
class StepButtons;

// Where a user describes his new channel and starts it. Who is called away finds all that he had filled in.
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
    QString description() const override { return m_form->description; }
    void onDescription(const QString& text) override { m_form->description = text; }
    QString mode() const override { return m_form->mode; }
    void onMode(const QString& mode) override;

private:
    // Lies in the screen's data, for the way back.
    struct Form : Object {
        QString title {};
        QString description = "";
        QString mode = QString::fromLatin1(ChatSettingsRemote::MODE_ALL);
        std::vector<int> categories {}; // indexes
        std::vector<int> languages {};
    };

    std::shared_ptr<MultiSelector> addChips(const QString& heading, const std::vector<int>& chosen);
    void keepForm();
    void onCategories();
    void proceed();
    void onStarted(bool success);

    std::shared_ptr<Form> m_form {};
    std::shared_ptr<MultiSelector> m_categories {};
    std::shared_ptr<MultiSelector> m_languages {};
    std::shared_ptr<StepButtons> m_buttons {};
};
