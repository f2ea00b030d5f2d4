/*
 * Turns a category's JSON into a chip bitmap. The two labels are made first, because the pill and
 * the box behind the count take their sizes from the measured texts. Both boxes go into the chip's
 * own graphics and the labels are added as children, then ChipDrawing::bitmap() turns the whole
 * into pixels. MultiSelector hands render() to ChipSelector as its renderer.
 */
#include "gui/components/selector/CategorySelectorItem.h"

#include "Config.h"
#include "gui/components/selector/ChipDrawing.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Sprite.h"
#include "utils/Convert.h"
#include "utils/FastUtils.h"

#include <QJsonObject>

namespace {
constexpr double ringThickness = 2;

int smallMargin() { return Config::fingers(0.07); }
}

std::shared_ptr<ImageBitmapData> CategorySelectorItem::render(
    const std::shared_ptr<SelectorItemData>& item, bool selected)
{
    if (!item)
        return nullptr;
    const QJsonObject category = item->data.toObject();
    const auto name = UIFactory::createLabel(
        0.35, selected ? AppTheme::GREY_DARK : AppTheme::GREY_MEDIUM, Convert::toText(category.value("name")));
    name->setPosition(ChipDrawing::marginH(), ChipDrawing::marginV());
    const auto total = UIFactory::createLabel(
        0.17, selected ? AppTheme::WHITE : AppTheme::GREY_MEDIUM, Convert::toText(category.value("total")));
    // The count starts where the name ends; its box reaches one small margin further to either
    // side.
    total->setX(name->x() + name->width());

    const auto chip = make<Sprite>();
    const BoxDrawing pill {.colour = ChipDrawing::yellow,
        .width = name->width() + 2 * ChipDrawing::marginH(),
        .height = name->height() + 2 * ChipDrawing::marginV(),
        .corner = double(Config::fingers(0.6))};
    if (selected)
        FastUtils::drawBoxToGraphics(chip->graphics(), pill);
    else
        FastUtils::drawBorderBoxToGraphics(chip->graphics(), pill, ringThickness);
    FastUtils::addBox(chip->graphics(),
        {.colour = selected ? AppTheme::RED_MEDIUM : AppTheme::WHITE,
            .width = total->width() + 2 * smallMargin(),
            .height = total->height(),
            .x = total->x() - smallMargin(),
            .corner = double(Config::fingers(0.2))});
    chip->addChild(name);
    chip->addChild(total);
    // The count's box ends at marginH + name + total + one small margin, so this width leaves
    // another small margin free to its right.
    return ChipDrawing::bitmap(
        *chip, name->width() + total->width() + ChipDrawing::marginH() + 2 * smallMargin(), pill.height);
}
