/*
 * Offers two tappable rows, messenger and payments, above the switch of DismissibleDialog.
 * createView() makes the parts, initScreen() sizes the switch, and drawView() renders each row
 * into a bitmap and stacks them from positionDrawing down. The height that results is left in
 * contentHeight for updateBack(). Activation and disposal pass to the base first and then to both
 * rows.
 */
#include "screens/dialogs/InfoDialog.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogData.h"
#include "sys/theme/AppTheme.h"

namespace {
int iconSide() { return 2 * Config::fingers(0.36); }

// The size is a share of the finger size: 0.34 of 80 gives 27. The text is escaped so that "<" or
// "&" in it cannot break the markup, and added after the arg() calls so that a "%1" in it is not
// taken for a place to fill.
QString run(const char* colour, double size, const QString& text)
{
    return QStringLiteral("<font color='%1' size='%2'>")
               .arg(QLatin1String(colour))
               .arg(int(size * Config::FINGER_SIZE()))
        + text.toHtmlEscaped() + QStringLiteral("</font>");
}
}

void InfoDialog::createView()
{
    DismissibleDialog::createView();
    m_messenger = addOption(bind<&InfoDialog::onMessenger>(this));
    m_payments = addOption(bind<&InfoDialog::onPayments>(this));
    for (auto& line : m_lines) {
        line = make<Picture>(UI::getHorizontalLine(1));
        container->addChild(line);
    }
}

// The button has no face yet; drawOption() gives it one, and a new one at each drawing.
std::shared_ptr<BitmapButton> InfoDialog::addOption(const Callback<QString>& onTap)
{
    const auto option = make<BitmapButton>();
    option->setStandartButtonParams(BitmapButton::Press::Lightens);
    option->tapCallback = onTap;
    container->addChild(option);
    return option;
}

// One double margin is left free on each side: a width of 600 and a double margin of 40 give 520.
int InfoDialog::rowWidth() const { return _width - 2 * Config::DOUBLE_MARGIN(); }

void InfoDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    DismissibleDialog::initScreen(data);
    // This changes the title in the dialog's data object itself, so whoever shares that object
    // sees the capitals too.
    if (const auto own = dataAs<DialogData>())
        own->title = own->title.toUpper();
    createSwitch(rowWidth());
}

void InfoDialog::drawOption(BitmapButton& option, IconId icon, const QString& text, const QString& secondText) const
{
    const int margin = Config::MARGIN();
    const auto picture = makeIcon(icon, iconSide(), iconSide());
    // The text begins after the icon with a margin on either side of it, and gets what remains of
    // the row: an icon of 56 and a margin of 20 put it at 96, which leaves 424 of a row of 520.
    const int textX = iconSide() + 2 * margin;
    const auto texts = UI::renderTextPlane(
        {
            .text = run("#3e4756", 0.34, text) + QStringLiteral("<br>") + run("#93a2ae", 0.22, secondText),
            .width = double(rowWidth() - textX),
            .align = Align::Left,
            .wordWrap = true,
            .isTransparent = true,
            .isHtml = true,
        },
        {.paddingH = double(margin), .paddingV = 0});
    // The taller of text and icon sets the height, and each is centred in it, so a wrapped text
    // makes the row grow.
    const int height = std::max(texts->height(), picture->height());
    const auto face = make<ImageBitmapData>("InfoDialog.option", rowWidth(), height, false, AppTheme::WHITE);
    face->draw(*picture, {.matrix = Matrix::translation(margin, (height - picture->height()) / 2)});
    face->draw(*texts, {.matrix = Matrix::translation(textX, (height - texts->height()) / 2)});
    // The rendered text has been copied into the face by now and is needed no longer.
    UI::disposeBMD(texts);
    option.setBitmapData(face, true);
}

void InfoDialog::drawView()
{
    DismissibleDialog::drawView();
    drawOption(*m_messenger, IconId::ChatIconRed, Lang::openMessenger, Lang::freeMessenger);
    drawOption(*m_payments, IconId::PayIconRed, Lang::openPayments, Lang::instantPayments);

    const int gap = Config::DOUBLE_MARGIN();
    double y = positionDrawing + gap;
    // Puts a node at the running y and moves y past it and one gap. The lines pass 0 as height, so
    // they get a full gap above and below but add nothing of their own.
    const auto place = [&y, gap](Node& node, double height) {
        node.setPosition(gap, int(y));
        y = int(y + height + gap);
    };
    place(*m_messenger, m_messenger->height());
    place(*m_lines[0], 0);
    place(*m_payments, m_payments->height());
    place(*m_lines[1], 0);
    for (const auto& line : m_lines)
        line->setWidth(rowWidth());
    // createSwitch() had the width of initScreen(); this brings the switch in step with the
    // present one.
    doNotShowAgain()->setViewWidth(rowWidth());

    // Five gaps lie above the switch and the sixth below it. With positionDrawing 100, rows of 60,
    // a switch of 64 and a gap of 40 the height is 524 and the switch stands at 420, one gap under
    // the second line at 380. Another row or line here needs its gap counted too.
    contentHeight = int(positionDrawing + m_messenger->height() + m_payments->height() + switchHeight() + 6 * gap);
    doNotShowAgain()->setPosition(gap, contentHeight - switchHeight() - gap);
    updateBack();
}

void InfoDialog::activateScreen()
{
    DismissibleDialog::activateScreen();
    // The base may have left the dialog inactive; the rows must then not take taps either.
    if (!_isActivated)
        return;
    m_messenger->activate();
    m_payments->activate();
}

void InfoDialog::deactivateScreen()
{
    // Asked before anything else, so that a late call does not touch rows that are disposed.
    if (_isDisposed)
        return;
    DismissibleDialog::deactivateScreen();
    m_messenger->deactivate();
    m_payments->deactivate();
}

void InfoDialog::dispose()
{
    if (_isDisposed)
        return;
    DismissibleDialog::dispose();
    m_messenger->dispose();
    m_payments->dispose();
    for (const auto& line : m_lines)
        UI::destroy(line);
}
