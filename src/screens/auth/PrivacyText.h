#pragma once

#include "platform/TextField.h"

// What the user agrees to by asking for a code; a tap anywhere opens the terms.
class PrivacyText : public TextField {
public:
    void draw(int width); // also after a change of language
    void activate();
    void deactivate();

protected:
    void construct() override;

private:
    void onTap();
};
