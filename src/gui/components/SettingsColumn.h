#pragma once

#include "gui/components/SettingsRow.h"

class Picture;
class ScrollPanel;

// What a settings screen shows from top to bottom in its scroll panel: rows, lines, captions and objects of its own.
// When the rows change, clear it and add them anew.
//
//     m_column = make<SettingsColumn>(m_panel);
//     m_column->addRow({.icon = IconId::MessageSoundIcon, .title = Lang::soundsOnMessages, .isOn = true,
//         .onSwitch = &GlobalSettings::setSoundOnMessages});
//     m_column->addLine();
//     m_exit = m_column->addRow({.icon = IconId::IconLogout, .title = Lang::logout, .onTap = ...});
//     ... on every layout:
//     m_column->layOut({Config::DOUBLE_MARGIN(), top}, width - 2 * Config::DOUBLE_MARGIN());
class SettingsColumn : public Object {
public:
    explicit SettingsColumn(const std::shared_ptr<ScrollPanel>& panel,
        SettingsRow::Room room = SettingsRow::Room::ForIcons, int gapBelowRows = 0)
        : m_panel(panel)
        , m_room(room)
        , m_gapBelowRows(gapBelowRows)
    {
    }

    std::shared_ptr<SettingsRow> addRow(const SettingsRow::Content& content);
    void addLine();
    void addCaption(const QString& text); // small and grey
    void addSpace(int pixels);
    // Only its y is set here; whoever adds it places it otherwise, uses and disposes it.
    void add(const std::shared_ptr<Node>& object);
    void clear();

    // Gives the y below the last.
    int layOut(QPoint corner, int width);

    void activate();
    void deactivate();
    void dispose() { clear(); }

private:
    struct Part {
        std::shared_ptr<Node> object {};
        std::shared_ptr<SettingsRow> row {}; // the same, if it is one
        std::shared_ptr<Picture> caption {}; // the same, if it is one
        QString text {}; // of the caption
        bool isLine = false; // as wide as the column
        bool isOwn = false; // of the screen, which sets its x
        int space = 0; // below
    };
    void add(const Part& part);

    std::shared_ptr<ScrollPanel> m_panel;
    SettingsRow::Room m_room;
    int m_gapBelowRows;
    std::vector<Part> m_parts {};
    bool m_isActive = false;
};
