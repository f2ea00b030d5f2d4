/*
 * Shows a sheet at the bottom of the screen with a user's avatar, name, contact and a text on how
 * long his protection still lasts. createView() builds the nodes once, initScreen() fills them
 * from the PaidBanScreenData, and drawView() stacks them from the top down. The sheet's height is
 * known only at the end of that stacking, so the white background and the sheet's own position
 * come last. The button and the back action share onBack().
 */
#include "screens/dialogs/paidBan/PaidProtectionInfoUserPopup.h"

#include "Config.h"
#include "data/paidBan/PaidBanProtectionData.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/CircleAvatar.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/Clock.h"
#include "platform/Picture.h"
#include "sys/applicationError/ApplicationErrors.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "sys/theme/AppTheme.h"
#include "utils/DateUtils.h"
#include "utils/TextFieldSettings.h"
#include "utils/TextUtils.h"
#include "vo/screen/PaidBanScreenData.h"

namespace {
constexpr Rgb nameColour = MainColors::DARK_BLUE;
constexpr Rgb contactColour = 0xDA2627;
constexpr Rgb descriptionColour = 0x76848C;
constexpr Rgb buttonColour = 0x78C043;

int radius() { return Config::FINGER_SIZE(); }
int gap() { return int(1.5 * Config::MARGIN()); }
int columnOf(int width) { return width - 2 * Config::DIALOG_MARGIN(); }

// `canceled` is in seconds and the clock in milliseconds, hence the factor 1000. With canceled =
// 1000100 and the clock at 1000040000, left is 60000, one minute.
QString describe(const PaidBanProtectionData& protection)
{
    // Without an end time the sentence stands alone. NaN has to be caught first: `left <= 0` is
    // false for it, so it would reach the formatter.
    if (std::isnan(protection.canceled))
        return Lang::paidBanProtectionWillBeValidFor;
    const double left = protection.canceled * 1000 - double(Clock::unixMilliseconds());
    if (left <= 0)
        return Lang::paidBanProtectionIsOver;
    return Lang::paidBanProtectionWillBeValidFor.text() + '\n' + DateUtils::getComfortTimeRepresentation(left);
}
}

void PaidProtectionInfoUserPopup::createView()
{
    BaseScreen::createView();
    m_sheet = make<Sprite>();
    m_avatar = make<CircleAvatar>();
    m_name = UIFactory::createParagraph(0.4, nameColour);
    m_contact = UIFactory::createParagraph(0.3, contactColour);
    m_shield = make<Picture>(makeIcon(IconId::ProtectionAddedIcon, Config::fingers(1.5), Config::fingers(2)));
    m_description = UIFactory::createParagraph(0.26, descriptionColour);
    m_panel = make<ScrollPanel>();
    m_panel->setBackground(false);
    m_panel->addObject(m_shield);
    m_panel->addObject(m_description);
    m_ok = make<BitmapButton>();
    m_ok->setStandartButtonParams(BitmapButton::Press::Darkens);
    m_ok->setDownScale(1);
    m_ok->tapCallback = bind<&PaidProtectionInfoUserPopup::onBack>(this);
    const std::shared_ptr<Node> bottomToTop[] {m_avatar, m_name, m_contact, m_panel->view(), m_ok};
    for (const auto& part : bottomToTop)
        m_sheet->addChild(part);
    _view->addChild(m_sheet);
}

void PaidProtectionInfoUserPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    const auto shown = dataAs<PaidBanScreenData>();
    // The return matters as much as the closing, since the lines below dereference the user and
    // the protection.
    if (!shown || !shown->user || !shown->protectionData) {
        ServiceScreenManager::closeView();
        ApplicationErrors::add("empty init data");
        return;
    }
    m_avatar->setData(shown->user, radius());
    m_name->setText(shown->user->getDisplayName());
    m_contact->setText(shown->user->contact());
    m_description->setText(describe(*shown->protectionData));
}

void PaidProtectionInfoUserPopup::drawView()
{
    if (_isDisposing)
        return;
    const int column = columnOf(_width);
    const auto place = [&](TextField& field, int y) {
        field.setWidth(column);
        field.setPosition(Config::DIALOG_MARGIN(), y);
        return int(y + field.height());
    };
    m_avatar->setX(_width / 2 - radius());
    // The name starts one gap below the avatar, which is two radii high.
    int y = place(*m_name, gap() + 2 * radius());
    // An empty contact takes no room: `y` stays at the bottom of the name.
    if (!m_contact->text().isEmpty())
        y = place(*m_contact, y + gap() / 2);
    y += int(1.3 * gap());

    // The button gets its bitmap before the panel is measured, because the height left for the
    // panel depends on the button's height.
    m_ok->setBitmapData(
        TextUtils::createbutton({.text = Lang::textOk, .color = AppTheme::WHITE, .size = 0.3 * Config::FINGER_SIZE()},
            {.backgroundColor = buttonColour,
                .backgroundAlpha = 1,
                .overridedWidth = (column - Config::DIALOG_MARGIN()) / 2.0}),
        true);
    // Shield and description are placed in the panel's own coordinates, so they start at 0 and not
    // at `y`.
    m_shield->setPosition(int((_width - m_shield->width()) / 2), 0);
    const int content = place(*m_description, int(m_shield->height()) + gap()) + Config::fingers(0.5);
    // The panel is as high as its content, but leaves room for the rest. With _height 1000, y 300,
    // a button of 80 and a gap of 20 it gets at most 1000 - 300 - 80 - 72 = 548. The sheet then
    // ends at 300 + 548 + 20 + 80 + 36 = 984, which keeps 16 free above it.
    const int height = std::min(content, int(_height - y - m_ok->height() - 3.6 * gap()));
    m_panel->view()->setY(y);
    m_panel->setWidthAndHeight(_width, height, false);
    m_panel->update();
    y += height + gap();
    m_ok->setPosition(int((_width - m_ok->width()) / 2), y);
    y += int(m_ok->height() + 1.8 * gap());
    // Cleared first, as each layout fills a rectangle again. The white begins one radius down, so
    // the upper half of the avatar stands out above the sheet.
    m_sheet->graphics().clear();
    m_sheet->graphics().fillRect(0, radius(), _width, y - radius(), AppTheme::WHITE);
    // Moves the finished sheet so that its lower edge meets the bottom of the screen.
    m_sheet->setY(_height - y);
}

void PaidProtectionInfoUserPopup::activateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::activateScreen();
    m_ok->activate();
    m_panel->enable();
}

void PaidProtectionInfoUserPopup::deactivateScreen()
{
    if (_isDisposed)
        return;
    BaseScreen::deactivateScreen();
    m_ok->deactivate();
    m_panel->disable();
}

void PaidProtectionInfoUserPopup::onBack()
{
    // Leaving by the button or by the back action ends invoice processing before the view closes.
    InvoiceManager::stopProcessInvoice();
    ServiceScreenManager::closeView();
}

void PaidProtectionInfoUserPopup::dispose()
{
    if (_isDisposing)
        return;
    BaseScreen::dispose();
    m_avatar->dispose();
    m_ok->dispose();
    m_panel->dispose();
}
