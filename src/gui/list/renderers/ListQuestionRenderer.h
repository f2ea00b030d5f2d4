#pragma once

#include "data/HitZoneData.h"
#include "gui/list/renderers/IListRenderer.h"
#include "platform/Sprite.h"

class MegaText;
class QuestionVO;
class TextField;

// A question: who asks, what, whether somebody answers, and what it is worth. The one without uid invites the user to
// ask.
class ListQuestionRenderer : public IListRenderer {
public:
    int getHeight(ListItem& item, int width) override;
    std::optional<std::size_t> heightKey(const ListItem&) const override { return 0; }
    std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) override;
    bool isTransparent() const override { return true; }
    std::vector<ContextAction> getContextActions(const Object& record) const override;
    void dispose() override { m_view->removeChildren(); }

protected:
    void construct() override;

private:
    struct Line;

    void drawInvitation();
    void drawQuestion(QuestionVO& question);
    void addAvatar(const QuestionVO& question, const ListItem& item, double y);
    void addAuthor(const QuestionVO& question, double y, double width);
    std::shared_ptr<MegaText> addText(QuestionVO& question, double width);
    // These end at the right, and give where they begin.
    double addUnread(const QuestionVO& question);
    double addReward(const QuestionVO& question, double right);
    void addPaidStamp(QuestionVO& question);

    std::shared_ptr<TextField> add(const Line& line);
    void fillRound(double x, double y, double width, double height, double corner, Rgb colour, double alpha = 1);

    std::shared_ptr<Sprite> m_view {};
    std::shared_ptr<Sprite> m_row {};
    // Of the row that is being drawn
    int m_width = 0;
    int m_height = 0;
    std::vector<HitZoneData> m_zones {};
};
