/*
 * Draws an item's label into a bitmap, on a filled yellow box when selected and on nothing
 * otherwise. Selector uses it as its renderer.
 */
#include "gui/components/selector/TextSelectorItem.h"

#include "Config.h"
#include "gui/components/selector/ChipDrawing.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Sprite.h"
#include "utils/FastUtils.h"

std::shared_ptr<ImageBitmapData> TextSelectorItem::render(const std::shared_ptr<SelectorItemData>& item, bool selected)
{
    if (!item)
        return nullptr;
    const auto label = UIFactory::createLabel(0.3, selected ? AppTheme::WHITE : AppTheme::GREY_MEDIUM, item->label);
    label->setPosition(ChipDrawing::marginH(), ChipDrawing::marginV());

    const auto chip = make<Sprite>();
    // The size comes from the label and the margins in both states, so a chip can be redrawn in
    // place: a label of 60 with margins of 25 gives 110.
    const double width = label->width() + 2 * ChipDrawing::marginH();
    const double height = label->height() + 2 * ChipDrawing::marginV();
    if (selected)
        FastUtils::addBox(chip->graphics(),
            {.colour = ChipDrawing::yellow, .width = width, .height = height, .corner = 0.6 * Config::FINGER_SIZE()});
    chip->addChild(label);
    return ChipDrawing::bitmap(*chip, width, height);
}
