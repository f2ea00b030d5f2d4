#pragma once

#include "screens/base/BaseScreen.h"
#include "sys/assets/IconId.h"

class IconButton;
class List;
class TextField;

// What the pickers over the whole dialog area share: a list below a header with a title and a close button.
class ListPickerBase : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    ListPickerBase(const char* listName, IconId closeIcon, int closeIconHeight);

    void createView() override;
    // One line, cut before the close button.
    void drawTitle(const QString& title, Rgb colour, bool bold);
    const std::shared_ptr<TextField>& titleField() const { return m_title; }
    virtual void onItemTap(const std::shared_ptr<Object>& row) = 0;
    virtual void onCloseTap();

    std::shared_ptr<List> list {};
    std::shared_ptr<Sprite> topBox {}; // the header
    std::shared_ptr<IconButton> closeBtn {};

private:
    const char* m_listName;
    IconId m_closeIcon;
    int m_closeIconHeight;
    std::shared_ptr<TextField> m_title {};
};
