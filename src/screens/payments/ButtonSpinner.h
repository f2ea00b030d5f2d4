#pragma once

#include <memory>

class BitmapButton;
class Preloader;

// Turns at the right end of a payments button while what the button began is on its way.
class ButtonSpinner {
public:
    // Null = nowhere. Also after the button was drawn anew.
    void showIn(const std::shared_ptr<BitmapButton>& button);

private:
    std::shared_ptr<Preloader> m_spinner {};
};
