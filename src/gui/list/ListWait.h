#pragma once

#include "platform/Sprite.h"

class List;
class Preloader;
class TextField;

// Stands where the rows of a list will be, below those that need no server: it is on its way, or the server can't be
// reached.
class ListWait : public Sprite {
public:
    void show();
    void hide();
    void fill(const List& list); // what its rows leave free

protected:
    void construct() override;

private:
    void follow();
    void showWords();
    void place();

    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<TextField> m_words {};
    int m_width = 0;
    int m_height = 0;
};
