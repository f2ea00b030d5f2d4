/*
 * Adds a round tick and white texts to a band of fixed width, at heights the caller gives in
 * fingers. Nothing is stacked here, so the caller has to keep them apart.
 */
#include "screens/purchase/PurchaseBand.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"
#include "utils/fitInto.h"
#include "utils/fittingSize.h"

void PurchaseBand::addDoneMark(double side, double top)
{
    const int pixels = Config::fingers(side);
    const auto mark = make<Picture>(makeIcon(IconId::doneRoundIcon2, pixels, pixels));
    mark->setPosition(int((m_width - mark->width()) / 2), top * Config::FINGER_SIZE());
    addChild(mark);
}

double PurchaseBand::addText(const QString& text, double size, double top)
{
    const int margin = Config::DIALOG_MARGIN();
    const int room = m_width - 2 * margin;
    const double finger = Config::FINGER_SIZE();
    // The fitting is worked out in pixels and the paragraph takes fingers, hence the multiplying
    // and dividing.
    const auto field = UIFactory::createParagraph(fittingSize(text, size * finger, room) / finger, AppTheme::WHITE);
    setLine(*field, text, room);
    field->setPosition(margin, top * Config::FINGER_SIZE());
    addChild(field);
    // The right edge of a centred line: in a band of 400 a text of 200 ends at 300.
    return (m_width + field->textWidth()) / 2;
}
