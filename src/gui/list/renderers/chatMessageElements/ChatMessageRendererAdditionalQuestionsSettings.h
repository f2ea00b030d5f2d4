#pragma once

#include "gui/list/renderers/chatMessageElements/ChatMessageRendererCard.h"

// A setting of the question being written, and what it is set to. Settings in a row form one block.
class ChatMessageRendererAdditionalQuestionsSettings : public ChatMessageRendererCard {
public:
    void updateHitzones(std::vector<HitZoneData>& zones) const override;
    int getSmallGap(const ListItem* item) const override;

protected:
    QSize layOut(const Message& message, int maxWidth, ListItem* item) override;

private:
    int addValue(const QString& value, int width, int y); // gives its height
};
