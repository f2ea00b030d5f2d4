#pragma once

#include "platform/Colour.h"
#include "platform/Sprite.h"

class Input;

// Takes a code as people pass it on: two groups of three capitals or digits.
class PromocodeFields : public Sprite {
public:
    struct Look {
        Rgb text = 0;
        Rgb placeholder = 0;
        Rgb line = 0;
    };
    static QString prompt(); // what an empty group shows

    explicit PromocodeFields(const Look& look)
        : m_look(look)
    {
    }

    QString code() const; // as far as it is typed
    bool isReady() const; // there is something in both groups
    Callback<> onEdit {};

    double width() const override;
    double height() const override;

    void activate();
    void deactivate();
    void dispose();

protected:
    void construct() override;

private:
    std::shared_ptr<Input> makeField(double x);
    void onFirstEdit();
    void onSecondEdit() { onEdit(); }

    const Look m_look;
    std::shared_ptr<Input> m_first {};
    std::shared_ptr<Input> m_second {};
};
