/*
 * Makes text fields with their format already set, sized in pixels or in parts of a finger size,
 * for the caller to fill and place.
 */
#include "gui/lightbox/UIFactory.h"

#include "Config.h"

std::shared_ptr<TextField> UIFactory::createTextField(int fontSize, bool multiline, bool autosize, Rgb colour)
{
    auto field = make<TextField>();
    field->setMultiline(multiline);
    field->setWordWrap(multiline);
    field->setFormat({.size = double(fontSize == -1 ? Config::fingers(0.3) : fontSize), .colour = colour});
    // The sample has high and deep letters, so the measured height has room for both. It needs the
    // format set above and is removed again afterwards; the field keeps the height.
    field->setText(QStringLiteral("|`qI"));
    field->setHeight(field->textHeight() + 4);
    field->setText({});
    if (autosize)
        field->setAutoSize(AutoSize::Left);
    return field;
}

std::shared_ptr<TextField> UIFactory::createLabel(double size, Rgb colour, const QString& text)
{
    auto field = make<TextField>();
    field->setFormat({.size = size * Config::FINGER_SIZE(), .colour = colour});
    field->setAutoSize(AutoSize::Left);
    field->setText(text);
    return field;
}

std::shared_ptr<TextField> UIFactory::createParagraph(double size, Rgb colour, Align align)
{
    auto field = make<TextField>();
    field->setFormat({.size = size * Config::FINGER_SIZE(), .colour = colour, .align = align});
    field->setMultiline(true);
    field->setWordWrap(true);
    field->setAutoSize(AutoSize::Left);
    return field;
}
