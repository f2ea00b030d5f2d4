#pragma once

#include "gui/list/renderers/TextRow.h"

// Somebody in the chat of a public question, and how many likes he got there: from the user, and from all.
class ChatUserReactionRenderer : public TextRow {
public:
    int getHeight(ListItem& item, int width) override;
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return false; }

protected:
    void fill(const ListItem& item) override;
    virtual bool isSortedByAll() const = 0; // that number is red

private:
    // Gives where they begin.
    double addLikes(int likes, double right, bool isSorting);
};

class ChatUserReactionMineRenderer : public ChatUserReactionRenderer {
protected:
    bool isSortedByAll() const override { return false; }
};

class ChatUserReactionAllRenderer : public ChatUserReactionRenderer {
protected:
    bool isSortedByAll() const override { return true; }
};
