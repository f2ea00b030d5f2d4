#pragma once

#include "gui/components/groupList/VOItemGL.h"
#include "platform/Sprite.h"
#include "sys/assets/IconId.h"

class BitmapButton;
class OptionSwitcher;
class Picture;

// A settings row, one finger high. It takes input from its making to its end.
class ItemGroupList : public Sprite {
public:
    static constexpr const char* TYPE_ARRAW = "arraw"; // leads somewhere
    static constexpr const char* TYPE_PLUS = "plus"; // adds something
    static constexpr const char* TYPE_SWITCH = "switch";

    struct Content {
        IconId icon = IconId::None;
        QString label {};
        QString id = QStringLiteral("");
        Callback<VOItemGL> callback {};
        QString type = QString::fromLatin1(TYPE_ARRAW); // any other than the three: a mere label
    };
    explicit ItemGroupList(const Content& content)
        : m_content(content)
    {
    }

    void setWidthAndHeight(int width, int = 0); // the height is its own
    double height() const override;
    const QString& id() const { return m_content.id; }
    const QString& type() const { return m_content.type; }
    // Of a switch row, else null.
    const std::shared_ptr<OptionSwitcher>& optionRow() const { return m_switch; }
    void dispose();

protected:
    void construct() override;

private:
    void layOut();
    std::shared_ptr<Sprite> drawContent() const;
    IconId sign() const;
    void onTap();
    void onSwitch(bool selected);

    Content m_content;
    int m_width = 320;
    std::shared_ptr<Sprite> m_label {};
    std::shared_ptr<BitmapButton> m_button {};
    std::shared_ptr<OptionSwitcher> m_switch {};
    std::shared_ptr<Picture> m_line {};
};
