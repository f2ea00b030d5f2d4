/*
 * Puts a lock beside the field of InputAlertDialog and chooses whether the code can be read while
 * it is typed.
 */
#include "screens/dialogs/ScreenSecureCodeDialog.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/Input.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
int lockSide() { return Config::fingers(0.4); }
}

void ScreenSecureCodeDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    InputAlertDialog::initScreen(data);
    const auto code = dataAs<SecureCodeDialogData>();
    // The text is readable when isStars is set or no data came. Only then is a given value filled
    // in.
    const bool isShown = !code || code->isStars;
    input->setParams(Lang::TEXT_SECURITY_CODE, isShown ? Input::MODE_INPUT : Input::MODE_PASSWORD);
    if (code && isShown && !code->value.isEmpty())
        input->setValue(code->value);
}

void ScreenSecureCodeDialog::recreateContent(double padding)
{
    InputAlertDialog::recreateContent(padding);
    const auto lock = make<Picture>(makeIcon(IconId::LockIcon, lockSide(), lockSide()));
    const int beside = lockSide() + Config::MARGIN();
    lock->setPosition(0, input->view()->y() + int((input->height() - lock->height()) / 2));
    content->addObject(lock);
    // The field gives up the room for the lock from the width the base class has just set: with a
    // lock of 40 and a margin of 10, a field of 400 becomes 350 wide and starts at 50.
    input->setWidth(input->width() - beside);
    input->view()->setX(beside);
}
