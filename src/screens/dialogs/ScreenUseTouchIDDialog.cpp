/*
 * Adds a finger image and a question to the content of the alert dialog, both centred in the width
 * between the paddings, and then a strip below them.
 */
#include "screens/dialogs/ScreenUseTouchIDDialog.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

namespace {
int fingerSide() { return Config::fingers(1.5); }
}

void ScreenUseTouchIDDialog::recreateContent(double padding)
{
    ScreenAlertDialog::recreateContent(padding);
    const double width = _width - 2 * padding;
    const auto finger = make<Picture>(makeIcon(IconId::TouchIDImage, fingerSide(), fingerSide()));
    finger->setX(int((width - finger->width()) / 2));
    content->addObject(finger);

    const auto question = UIFactory::createParagraph(0.3, AppTheme::GREY_DARK);
    question->setText(Lang::useTouchIDPayments);
    question->setWidth(width);
    // The image keeps its y of 0, so its height alone tells where the question starts: 75 high
    // with a double margin of 20 puts it at 95.
    question->setPosition(int((width - question->width()) / 2), finger->height() + Config::DOUBLE_MARGIN());
    content->addObject(question);
    addStrip(question->y() + question->height());
}
