#pragma once

#include "screens/base/BaseScreen.h"

class IconButton;
class List;
class TextField;

// The frame of the pickers that fill the dialog area: a list under a red band with the title and a close button.
class BandPickerBase : public BaseScreen {
public:
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    explicit BandPickerBase(const char* listName)
        : m_listName(listName)
    {
    }

    void createView() override;
    void drawView() override;
    virtual QString title() const = 0;
    virtual QRect listArea() const;
    virtual void onItemTap(const std::shared_ptr<Object>& row) = 0;

    const std::shared_ptr<List>& list() const { return m_list; }

private:
    void onCloseTap();

    const char* m_listName;
    std::shared_ptr<List> m_list {};
    std::shared_ptr<Sprite> m_band {};
    std::shared_ptr<IconButton> m_closeButton {};
    std::shared_ptr<TextField> m_title {};
};
