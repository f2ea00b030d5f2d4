/*
 * Stacks a picture, a short text, a button and the "do not show again" switch in a dialog that can
 * be dismissed. drawView() sizes text, button and switch first, gives the picture the height that
 * remains, and then places all four from the top down. The total goes to the base class as
 * contentHeight. A tap on the button answers with 0.
 */
#include "screens/dialogs/questions/QuestionRulesDialog.h"

#include "Config.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "screens/dialogs/DialogButton.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogData.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

namespace {
int widest() { return 5 * Config::FINGER_SIZE(); }
int pictureSide() { return Config::fingers(2.5); }
}

void QuestionRulesDialog::createView()
{
    DismissibleDialog::createView();
    m_picture = make<Picture>(makeIcon(IconId::QuestionRulesImage, pictureSide(), pictureSide()));
    m_text = UIFactory::createParagraph(0.26, AppTheme::GREY_DARK);
    m_button = make<DialogButton>(Lang::readRules, true);
    m_button->tapCallback = bind<&QuestionRulesDialog::onRead>(this);
    for (const auto& part : Nodes {m_picture, m_text, m_button})
        container->addChild(part);
}

void QuestionRulesDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    DismissibleDialog::initScreen(data);
    const auto own = dataAs<DialogData>();
    // A text in the dialog data wins; missing data or an empty text falls back to the standard
    // sentence.
    m_text->setText(own && !own->text.isEmpty() ? own->text : Lang::questionInfoShortText);
    createSwitch(widest());
}

void QuestionRulesDialog::drawView()
{
    // The width is settled before the base class lays out its part, and positionDrawing is read
    // after that.
    contentWidth = std::min(widest(), _width);
    DismissibleDialog::drawView();
    const int gap = Config::DOUBLE_MARGIN();
    const int inner = contentWidth - 2 * gap;
    m_text->setWidth(inner);
    m_button->setSizeLimits(0, inner);
    m_button->draw();
    doNotShowAgain()->setViewWidth(inner);
    // On a phone that lies on its side the picture takes what the others leave.
    const double others = positionDrawing + 5 * gap + m_text->height() + m_button->getHeight() + switchHeight();
    // The five gaps are the one above the picture and one below each of the four parts. With a
    // screen height of 600, 450 for the others and a side of 250 the scale is 0.6, so the picture
    // is 150 high. It is never enlarged, and shrinks to 0 if there is no room. Dividing by the
    // unscaled side keeps repeated layouts from adding up.
    m_picture->setScale(std::clamp((screenHeight - others) / pictureSide(), 0.0, 1.0));
    double y = positionDrawing + gap;
    const auto place = [&](Node& node, double width, double height) {
        node.setPosition(int((contentWidth - width) / 2), int(y));
        y += height + gap;
    };
    place(*m_picture, m_picture->width(), m_picture->height());
    place(*m_text, inner, m_text->height());
    place(*m_button, m_button->getWidth(), m_button->getHeight());
    place(*doNotShowAgain(), inner, switchHeight());
    // `y` already includes the gap below the switch, which becomes the lower margin.
    contentHeight = int(y);
    updateBack();
}

void QuestionRulesDialog::activateScreen()
{
    DismissibleDialog::activateScreen();
    // The base class may have declined to activate, and then the button must stay inactive too.
    if (!_isActivated)
        return;
    m_button->activate();
}

void QuestionRulesDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    DismissibleDialog::deactivateScreen();
    m_button->deactivate();
}

void QuestionRulesDialog::dispose()
{
    if (_isDisposed)
        return;
    DismissibleDialog::dispose();
    m_button->dispose();
}
