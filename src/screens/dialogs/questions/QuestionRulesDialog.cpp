#include "screens/dialogs/questions/QuestionRulesDialog.h"

#include "Config.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "screens/dialogs/DialogButton.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

namespace {
int widest() { return 5 * Config::FINGER_SIZE(); }
int pictureSide() { return Config::fingers(2.5); }
int switchHeight() { return Config::fingers(0.8); }
}

void QuestionRulesDialog::createView()
{
    PopupDialogBase::createView();
    m_picture = make<Picture>(makeIcon(IconId::QuestionRulesImage, pictureSide(), pictureSide()));
    m_text = UIFactory::createParagraph(0.26, AppTheme::GREY_DARK);
    m_button = make<DialogButton>(Lang::readRules, true);
    m_button->tapCallback = bind<&QuestionRulesDialog::onRead>(this);
    m_switch = make<OptionSwitcher>();
    for (const std::shared_ptr<Node>& part :
        std::initializer_list<std::shared_ptr<Node>> {m_picture, m_text, m_button, m_switch})
        container->addChild(part);
}

void QuestionRulesDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    PopupDialogBase::initScreen(data);
    const auto own = dataAs<DialogData>();
    m_text->setText(own && !own->text.isEmpty() ? own->text : Lang::questionInfoShortText);
    m_switch->create({.width = widest(), .height = switchHeight(), .label = Lang::doNotShowAgain});
}

void QuestionRulesDialog::drawView()
{
    contentWidth = std::min(widest(), _width);
    PopupDialogBase::drawView();
    const int gap = Config::DOUBLE_MARGIN();
    const int inner = contentWidth - 2 * gap;
    m_text->setWidth(inner);
    m_button->setSizeLimits(0, inner);
    m_button->draw();
    m_switch->setViewWidth(inner);
    double y = positionDrawing + gap;
    const auto place = [&](Node& node, double width, double height) {
        node.setPosition(int((contentWidth - width) / 2), int(y));
        y += height + gap;
    };
    place(*m_picture, m_picture->width(), m_picture->height());
    place(*m_text, inner, m_text->height());
    place(*m_button, m_button->getWidth(), m_button->getHeight());
    place(*m_switch, inner, switchHeight());
    contentHeight = int(y);
    updateBack();
}

void QuestionRulesDialog::answer(int id)
{
    reportAndClose(*this, [this, id] {
        if (const auto data = dataAs<InfoDialogData>())
            data->onChoice({id, m_switch->isSelected()});
    });
}

void QuestionRulesDialog::activateScreen()
{
    PopupDialogBase::activateScreen();
    if (!_isActivated)
        return;
    m_button->activate();
    m_switch->activate();
}

void QuestionRulesDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    PopupDialogBase::deactivateScreen();
    m_button->deactivate();
    m_switch->deactivate();
}

void QuestionRulesDialog::dispose()
{
    if (_isDisposed)
        return;
    PopupDialogBase::dispose();
    m_button->dispose();
    m_switch->dispose();
}
