/*
 * Shows one heading with a check mark that unfolds a column of questions below it. The questions
 * are all built in construct(), and toggle() only attaches or detaches the sprite that holds them,
 * so answers outlive a closed box. A tap redraws with the width of the last draw() and then tells
 * the owner, who can read the new height() at that point.
 */
#include "screens/payments/questionnaire/QBox.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UI.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/TextField.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double blockTextSize = 0.3;
constexpr double blockLineAlpha = 0.2;
}

void QBox::construct()
{
    Sprite::construct();
    m_text = UIFactory::createParagraph(blockTextSize, AppTheme::BLACK, Align::Left);
    m_text->setText(m_label);
    m_mark = make<BitmapButton>();
    m_mark->setStandartButtonParams();
    m_mark->scrollAlong();
    const int around = Config::FINGER_SIZE_DOT_5();
    m_mark->setOverflow(around, around, around, around);
    m_mark->tapCallback = bind<&QBox::toggle>(this);
    addChild(m_text);
    addChild(m_mark);
    m_box = make<Sprite>();
    for (const QBoxItem::Question& question : m_questions) {
        m_items.push_back(make<QBoxItem>(question));
        m_box->addChild(m_items.back());
    }
    drawMark();
}

int QBox::answered() const
{
    return int(std::ranges::count_if(m_items, [](const auto& item) { return item->answer() != nullptr; }));
}

// Ticked or not makes no difference here. With no questions at all, 0 equals 0 and the box counts
// as full.
bool QBox::isFull() const { return answered() == int(m_items.size()); }

// Of three questions, one or two answers give true; none or three give false.
bool QBox::isHalfFilled() const { return answered() > 0 && !isFull(); }

void QBox::toggle()
{
    m_isOpen = !m_isOpen;
    if (m_isOpen)
        addChild(m_box);
    else
        removeChild(m_box);
    drawMark();
    // The height has to be up to date before m_onToggled() runs, since it differs between open and
    // closed.
    draw(m_width);
    if (m_isActive)
        activate();
    m_onToggled();
}

void QBox::drawMark()
{
    m_mark->setBitmapData(UI::renderCheckBox(m_isOpen ? CheckBoxLook {.check = true, .backgroundColor = AppTheme::WHITE}
                                                      : CheckBoxLook {}),
        true);
}

void QBox::draw(int width)
{
    m_width = width;
    const int around = Config::FINGER_SIZE_DOT_5();
    m_mark->setPosition(around, around);
    const int left = int(m_mark->width()) + 2 * around;
    m_text->setWidth(std::max(1, width - left - Config::MARGIN()));
    // The text is centred on the row of the mark, unless it is taller than that row. With a mark
    // of 40 and 20 around it the row is 80: a text of 30 starts at 25, while one of 100 starts at
    // 0 and sets the height itself.
    m_text->setPosition(left, std::max(0, int((m_mark->height() + 2 * around - m_text->height()) / 2)));
    m_height = std::max(m_mark->height() + 2 * around, m_text->y() + m_text->height());

    graphics().clear();
    if (!m_isOpen) {
        graphics().fillRect(0, m_height - 1, width, 1, AppTheme::BLACK, blockLineAlpha);
        return;
    }
    m_box->setPosition(left, int(m_text->y() + m_text->height()) + Config::fingers(0.3));
    double y = 0;
    for (const auto& item : m_items) {
        item->setY(y);
        item->draw(width, left, item == m_items.back());
        y += item->height();
    }
    // The items were stacked from 0 inside m_box, so its own offset is added.
    m_height = m_box->y() + y;
}

void QBox::activate()
{
    m_isActive = true;
    m_mark->activate();
    // Runs again after each toggle of an active box, so that the fields follow m_isOpen.
    for (const auto& item : m_items)
        setActive(m_isOpen, item);
}

void QBox::deactivate()
{
    m_isActive = false;
    m_mark->deactivate();
    for (const auto& item : m_items)
        item->deactivate();
}

void QBox::dispose()
{
    m_mark->dispose();
    for (const auto& item : m_items)
        item->dispose();
}
