#include "screens/dialogs/ScreenUseTouchIDDialog.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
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

    const auto question = make<TextField>();
    question->setFormat(
        {.size = 0.3 * Config::FINGER_SIZE(), .colour = AppTheme::GREY_DARK, .align = Align::Center});
    question->setMultiline(true);
    question->setWordWrap(true);
    question->setAutoSize(AutoSize::Left);
    question->setText(Lang::useTouchIDPayments);
    question->setWidth(width);
    question->setPosition(int((width - question->width()) / 2), finger->height() + Config::DOUBLE_MARGIN());
    content->addObject(question);

    const auto strip = make<Sprite>();
    strip->graphics().fillRect(0, 0, 1, Config::DOUBLE_MARGIN(), AppTheme::WHITE, 0);
    strip->setY(question->y() + question->height());
    content->addObject(strip);
}
