#pragma once

#include "screens/base/BaseScreen.h"

class FullscreenTextEditor;
class LinkRow;
class ScrollPanel;
class SettingsColumn;
class SettingsRow;
class TitleTextEditor;
class TopBarScreen;

// What a new channel and an old one are described with: title, description and who may write, in a column that scrolls.
// Subclasses choose the order, and keep the values.
class ChannelFormScreen : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void onShowComplete() override;
    void clearView() override;

protected:
    void createView() override;
    void drawView() override;
    virtual void layOut(); // after rows have changed their height
    virtual void sizePanel(ScrollPanel& panel, int height); // as high as that, or above something else
    virtual void updateActivity(bool isOn);

    const std::shared_ptr<TopBarScreen>& topBar() const { return m_topBar; }
    const std::shared_ptr<SettingsColumn>& column() const { return m_column; }
    int contentWidth() const;

    const std::shared_ptr<TitleTextEditor>& addTitle();
    const std::shared_ptr<TitleTextEditor>& title() const { return m_title; }

    void addDescription();
    virtual QString description() const = 0;
    virtual void onDescription(const QString& text) = 0;

    void addMode();
    void showMode(); // as it is now
    void setModeIsEnabled(bool enabled);
    virtual QString mode() const = 0;
    virtual void onMode(const QString& mode) = 0; // another one was chosen

    // Nothing answers while a request runs, whatever dialogs open and close meanwhile.
    void setIsLocked(bool locked);

private:
    void editDescription();
    void onDescriptionEdited(bool ok, const QString& text);
    void chooseMode();
    void onModeChosen(const std::shared_ptr<LinkRow>& row);

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<SettingsColumn> m_column {};
    std::shared_ptr<TitleTextEditor> m_title {};
    std::shared_ptr<FullscreenTextEditor> m_editor {};
    std::shared_ptr<SettingsRow> m_mode {};
    bool m_isLocked = false;
};
