/*
 * Draws the bar above a picture: a back button, a title cut to the room that is left, and a square
 * button for each action. setData() and setSize() both rebuild the buttons before the title, whose
 * width depends on how many there are. m_buttons and m_buttonsData match by index. The buttons are
 * made anew rather than changed, also after an image has been saved.
 */
#include "gui/lightbox/LightboxHeader.h"

#include "Config.h"
#include "gui/button/AttachScreenButton.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/assets/makeIcon.h"
#include "sys/photoGaleryManager/FilesSaveUtility.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"

namespace {
constexpr double groundOpacity = 0.8;

int backSide() { return Config::fingers(0.38 * 0.85); }
double titleSize() { return 0.38 * Config::FINGER_SIZE(); }
int actionInset() { return Config::fingers(0.5); }
}

ViewTurn ViewTurn::of(const QString& orientation)
{
    if (orientation == QLatin1String("rotatedLeft"))
        return {.degrees = 90, .leftGap = Config::APPLE_TOP_OFFSET()};
    if (orientation == QLatin1String("rotatedRight"))
        return {.degrees = -90, .rightGap = Config::APPLE_TOP_OFFSET()};
    // Any other text, the empty one included, means upright, without gaps.
    return {};
}

LightboxHeader::LightboxHeader(int width, int height)
    : m_width(width)
    , m_height(height)
{
}

void LightboxHeader::construct()
{
    Sprite::construct();
    m_backButton = make<BitmapButton>();
    m_backButton->setStandartButtonParams(BitmapButton::Press::Grows);
    m_backButton->setBitmapData(makeIcon(IconId::IconBack, backSide(), backSide()));
    m_backButton->tapCallback = bind<&LightboxHeader::onBack>(this);
    m_backButton->activate();
    m_title = make<Picture>(nullptr, true);
    addChild(m_title);
    addChild(m_backButton);
    layOut();
    // A save can change an action's icon or what it allows. dispose() takes this off again.
    FilesSaveUtility::signalOnImageSaved.add(bind<&LightboxHeader::updateButtons>(this));
}

void LightboxHeader::layOut()
{
    graphics().clear();
    graphics().fillRect(0, 0, m_width, m_height, 0, groundOpacity);
    // The same space on every side centres the button in the height. In a bar of 100, a button of
    // 60 gets 20 around it, and the overflow of 20 above and below makes up the full height.
    const int around = (m_height - int(m_backButton->height())) / 2;
    m_backButton->setOverflow(around, around, around, around);
    m_backButton->setPosition(around + m_turn.leftGap, around);
    m_backButton->rotationAdded = m_turn.degrees;
    m_title->setX(m_backButton->x() + m_backButton->width() + 2 * Config::MARGIN());
}

void LightboxHeader::setSize(int width, int height, const ViewTurn& turn)
{
    m_width = width;
    m_height = height;
    m_turn = turn;
    // The order matters: this places the title's left end, updateButtons() sets the number of
    // buttons, and setTitle() measures the room between the two.
    layOut();
    updateButtons();
    setTitle(m_currentTitle);
}

void LightboxHeader::setData(const QString& title, const Actions& buttonsData)
{
    m_buttonsData = buttonsData;
    updateButtons();
    setTitle(title);
}

void LightboxHeader::clear()
{
    // The empty title is ignored by setTitle(), so the text and its bitmap are cleared separately
    // below.
    setData({}, {});
    m_currentTitle.clear();
    UI::replaceBitmap(*m_title, nullptr);
}

void LightboxHeader::setTitle(const QString& title)
{
    if (title.isEmpty())
        return;
    m_currentTitle = title;
    // With a width of 800, no gap, a height of 100, two buttons and a margin of 10, the title may
    // reach 590. If it starts at 150, it gets 440. On a bar too narrow for it, the width below
    // stays at least 1.
    const int right = m_width - m_turn.rightGap - m_height * int(m_buttons.size()) - Config::MARGIN();
    UI::replaceBitmap(*m_title,
        TextUtils::createTextFieldData({
            .text = title,
            .width = std::max(1.0, right - m_title->x()),
            .multiline = false,
            .align = Align::Left,
            .fontSize = titleSize(),
            .textColor = AppTheme::WHITE,
            .isTransparent = true,
            .truncate = true,
        }));
    m_title->setY(int((m_height - m_title->height()) / 2));
}

// --- Actions ---

void LightboxHeader::updateButtons()
{
    removeButtons();
    int x = m_width - m_turn.rightGap;
    for (const auto& action : m_buttonsData) {
        const auto button = make<AttachScreenButton>(action);
        button->setSizes(m_height, m_height, actionInset());
        button->draw();
        button->setRotationAdded(m_turn.degrees);
        // Stepped before it is used, as x is a button's left edge. In a bar 800 wide and 100 high
        // without a gap, the first action lies at 700 and the second at 600.
        x -= m_height;
        button->setX(x);
        addChild(button);
        button->show();
        m_buttons.push_back(button);
    }
    if (m_isActive)
        activateButtons();
}

void LightboxHeader::activateButtons()
{
    // Buttons whose action is not possible now are left inactive, but stay in place.
    for (std::size_t i = 0; i < m_buttons.size(); ++i)
        if (m_buttonsData[i]->isPossible())
            m_buttons[i]->activate();
}

bool LightboxHeader::hasButtonAt(QPointF stagePoint) const
{
    const int width = m_height * int(m_buttons.size());
    // Measured in the bar's own coordinates, so it also holds while the view is turned.
    return visible() && QRectF(m_width - m_turn.rightGap - width, 0, width, m_height).contains(fromStage(stagePoint));
}

void LightboxHeader::removeButtons()
{
    // The member is emptied before the buttons are disposed of, so it holds none that is half
    // gone.
    for (const auto& button : std::exchange(m_buttons, {})) {
        // The action outlives its button: m_buttonsData keeps it and the next button is made from
        // it, so it is taken out before dispose().
        button->takeAction();
        button->dispose();
        removeChild(button);
    }
}

// --- Life ---

void LightboxHeader::activate()
{
    m_isActive = true;
    m_backButton->activate();
    activateButtons();
}

void LightboxHeader::deactivate()
{
    m_isActive = false;
    m_backButton->deactivate();
    for (const auto& button : m_buttons)
        button->deactivate();
}

void LightboxHeader::dispose()
{
    FilesSaveUtility::signalOnImageSaved.remove(bind<&LightboxHeader::updateButtons>(this));
    clear();
    m_backButton->dispose();
    graphics().clear();
}
