/*
 * Draws and runs the part of a payment form that protects a transfer with a code. A tap on the top
 * row turns it on or off; while it is on, two entries open a dialog each and a further row
 * switches between dots and plain text. Changes by the user end in onChanged, which redraws, sets
 * what takes input and tells the owner. The form has to call compareEnterAndRepeatSC before it
 * reads code(), since only that check accepts a code, and a later switch empties it again.
 */
#include "screens/payments/SendMoneySecureCodeItem.h"

#include "Config.h"
#include "gui/button/BitmapToggleSwitch.h"
#include "gui/button/DrawnButton.h"
#include "gui/components/setActive.h"
#include "gui/lightbox/UIFactory.h"
#include "langs/Lang.h"
#include "platform/Delayed.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "sys/assets/makeIcon.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double beforeRepetition = 1; // seconds
constexpr int mostMasked = 9; // of a longer code fewer dots are shown
constexpr int shownOfLonger = 8;
constexpr double captionSize = 0.21; // fingers
constexpr double textSize = 0.34;
constexpr QChar dot = u'\u2022';

int iconSide() { return Config::fingers(0.36); }
int entryHeight() { return Config::fingers(0.8); }

std::shared_ptr<BitmapToggleSwitch> makeSwitch(bool isOn)
{
    // It gets no tap handler: it is only drawn into the face of the top row, which takes the tap.
    const auto toggler = make<BitmapToggleSwitch>();
    toggler->setIsSelected(isOn);
    return toggler;
}

QString masked(const QString& code)
{
    // Nine characters give nine dots, but ten or more give eight, so the dots of a long code don't
    // tell its length.
    return QString(code.size() > mostMasked ? shownOfLonger : int(code.size()), dot);
}
}

// A button whose look is a drawing handed in from outside. The draw methods build a temporary tree
// of sprites and pass it on, so a new state needs a new drawing.
class SendMoneySecureCodeItem::Face : public DrawnButton {
public:
    void draw(const Sprite& drawing, int width, int height) { setFace("CodeProtection", drawing, width, height); }
};

SendMoneySecureCodeItem::SendMoneySecureCodeItem(const Callback<>& callbackFunc)
    : m_callbackFunc(callbackFunc)
{
}

SendMoneySecureCodeItem::~SendMoneySecureCodeItem() = default;

void SendMoneySecureCodeItem::construct()
{
    Sprite::construct();
    const auto button = [](const Callback<QString>& onTap) {
        const auto face = make<Face>();
        face->usePreventOnDown = false;
        face->tapCallback = onTap;
        return face;
    };
    m_top = button(bind<&SendMoneySecureCodeItem::onTopTap>(this));
    m_top->setDownScale(1);
    m_top->setDownAlpha(0);
    m_entries[First] = button(bind<&SendMoneySecureCodeItem::enterFirst>(this));
    m_entries[Repetition] = button(bind<&SendMoneySecureCodeItem::enterRepetition>(this));
    m_showPass = button(bind<&SendMoneySecureCodeItem::onShowPassTap>(this));
    m_explanation = UIFactory::createParagraph(captionSize, AppTheme::GREY_MEDIUM, Align::Left);
    // The other parts are made here but join the display only in draw(), while protection is on.
    addChild(m_top);
}

// --- The code ---

bool SendMoneySecureCodeItem::matches() const
{
    // Two empty entries are equal but don't count as a match, so protection can't be on with no
    // code at all.
    return !m_texts[First].isEmpty() && m_texts[First] == m_texts[Repetition];
}

QString SendMoneySecureCodeItem::compareEnterAndRepeatSC()
{
    // Decided before any return, so a failed check also drops a code that was accepted earlier.
    m_code = m_isON && matches() ? m_texts[First] : QStringLiteral("");
    if (!m_isON || matches())
        return QStringLiteral("");
    const bool hasFirst = !m_texts[First].isEmpty();
    const bool hasRepetition = !m_texts[Repetition].isEmpty();
    // The message names the missing step: "1234" with no repetition asks for the repetition, a
    // repetition alone asks for the code, and two different texts are reported as not matching.
    const LangText problem = hasFirst && hasRepetition ? Lang::ALERT_DONT_MATCH_SC
        : hasFirst                                     ? Lang::ALERT_REPEAT_SC
        : hasRepetition                                ? Lang::ALERT_ENTER_SC
                                                       : Lang::ALERT_ENTER_REPEAT_SC;
    DialogManager::alert({.title = Lang::textAlert, .text = problem});
    return problem;
}

void SendMoneySecureCodeItem::setON(bool isON)
{
    // Each call starts from nothing: both entries, the accepted code and the choice of plain text
    // are dropped. It neither redraws nor tells the owner; that is left to the caller.
    m_isON = isON;
    m_isShowPass = false;
    m_texts[First] = m_texts[Repetition] = QStringLiteral("");
    m_code = QStringLiteral("");
}

void SendMoneySecureCodeItem::onTopTap()
{
    setON(!m_isON);
    onChanged();
}

void SendMoneySecureCodeItem::onShowPassTap()
{
    m_isShowPass = !m_isShowPass;
    onChanged();
}

void SendMoneySecureCodeItem::enter(Entry entry)
{
    // A repetition dialog that is still scheduled would otherwise open on top of the one shown
    // now.
    Delayed::cancel(bind<&SendMoneySecureCodeItem::enterRepetition>(this));
    DialogManager::showSecureCode(
        [keep = shared(this), entry](int button, const QString& text) { keep->onEntered(entry, button, text); },
        entry == First, m_isShowPass, m_texts[entry]);
}

void SendMoneySecureCodeItem::onEntered(Entry entry, int button, const QString& text)
{
    // A button other than 1 keeps the old text. An answer that comes after protection was switched
    // off is ignored too, else a hidden entry would be filled.
    if (m_isDisposed || !m_isON || button != 1)
        return;
    m_texts[entry] = text;
    onChanged();
    // The repetition is asked for by itself one second after the first code, but only if there is
    // none yet. If the first code is changed later, the old repetition stays and matches()
    // compares it with the new code.
    if (entry == First && m_texts[Repetition].isEmpty())
        Delayed::seconds(beforeRepetition, bind<&SendMoneySecureCodeItem::enterRepetition>(this));
}

void SendMoneySecureCodeItem::onChanged()
{
    // The owner is told last, so that it finds the new drawing when it asks for the height.
    draw();
    updateInput();
    m_callbackFunc();
}

// --- Looks ---

void SendMoneySecureCodeItem::drawView(int width)
{
    // Only a new, usable width draws here; a change of state has to go through draw() itself.
    if (width == m_width || width < 1)
        return;
    m_width = width;
    draw();
}

void SendMoneySecureCodeItem::drawViewLang()
{
    setON(false);
    draw();
    updateInput();
}

void SendMoneySecureCodeItem::draw()
{
    // Before the first width there is nothing to lay out. The drawView() that brings one draws the
    // state reached by then.
    if (m_isDisposed || m_width < 1)
        return;
    drawTop();
    // The children are put together anew each time, so with protection off the top row is the only
    // one left.
    removeChildren();
    addChild(m_top);
    if (!m_isON)
        return;

    // Text and width come first, because the height they give decides where the entries below
    // begin.
    m_explanation->setText(Lang::TEXT_LACALISATION_DESCRIPTION_SC);
    m_explanation->setWidth(m_width);
    m_explanation->setPosition(0, m_top->height() + Config::MARGIN());
    drawEntry(First);
    drawEntry(Repetition);
    const int entriesTop = int(m_explanation->y() + m_explanation->height() + Config::MARGIN());
    m_entries[First]->setPosition(0, entriesTop);
    m_entries[Repetition]->setPosition(m_width - m_entries[Repetition]->width(), entriesTop);

    const auto row = make<Sprite>();
    const auto box = make<Picture>(
        makeIcon(m_isShowPass ? IconId::CheckFill : IconId::CheckEmpty, Config::fingers(0.35), Config::fingers(0.35)));
    const auto label = UIFactory::createLabel(0.3, AppTheme::GREY_DARK, Lang::TXT_SHOW_PASS);
    row->addChild(box);
    row->addChild(label);
    box->setY(int((label->height() - box->height()) / 2));
    label->setX(box->width() + Config::MARGIN());
    // Box and label form one face as wide as the block, so a tap on the label switches as well.
    m_showPass->draw(*row, m_width, int(label->height()));
    m_showPass->setPosition(0, entriesTop + entryHeight() + Config::DOUBLE_MARGIN());
    for (const auto& part : Nodes {m_explanation, m_entries[First], m_entries[Repetition], m_showPass})
        addChild(part);
}

void SendMoneySecureCodeItem::drawTop()
{
    const auto top = make<Sprite>();
    const auto title = UIFactory::createLabel(captionSize, AppTheme::GREY_MEDIUM, Lang::codeProtection);
    // The lock turns green only when both entries match, which shows the user the result before
    // the form checks it.
    const auto lock
        = make<Picture>(m_isON ? makeIcon(IconId::LockIcon, iconSide(), iconSide(),
                            matches() ? AppTheme::GREEN_MEDIUM : AppTheme::GREY_MEDIUM)
                               : makeIcon(IconId::UnlockIcon, iconSide(), iconSide(), AppTheme::GREY_MEDIUM));
    const auto state = UIFactory::createLabel(textSize, AppTheme::GREY_DARK, m_isON ? Lang::textEnabled : Lang::notSet);
    const auto toggler = makeSwitch(m_isON);

    const double rowTop = title->height() + Config::MARGIN();
    const double rowHeight = std::max(state->height(), toggler->height());
    // Centres a part within the row: with the row's top at 30 and a height of 40, a part 20 high
    // is placed at 40.
    const auto centred
        = [&](Node& part, double x) { part.setPosition(int(x), int(rowTop + (rowHeight - part.height()) / 2)); };
    centred(*lock, 0);
    centred(*state, iconSide() + Config::MARGIN());
    centred(*toggler, m_width - toggler->width());
    for (const auto& part : Nodes {title, lock, state, toggler})
        top->addChild(part);
    m_top->draw(*top, m_width, int(rowTop + rowHeight));
}

void SendMoneySecureCodeItem::drawEntry(Entry entry)
{
    // At a width of 301 and a double margin of 20 each entry gets 140. The repetition is set flush
    // right at 161, so the odd pixel goes into the gap.
    const int width = (m_width - Config::DOUBLE_MARGIN()) / 2;
    const QString& code = m_texts[entry];
    const LangText prompt = entry == First ? Lang::BTN_ENTER_CODE : Lang::BTN_REPEAT_CODE;
    const auto text = code.isEmpty()
        ? UIFactory::createLabel(textSize, AppTheme::GREY_MEDIUM, prompt)
        : UIFactory::createLabel(textSize, AppTheme::BLACK, m_isShowPass ? code : masked(code));
    text->setY(int((entryHeight() - text->height()) / 2));
    const auto field = make<Sprite>();
    // The line takes the last pixel inside the entry, so the field keeps to entryHeight(), by
    // which draw() places the row below.
    field->graphics().fillRect(0, entryHeight() - 1, width, 1, AppTheme::GREY_MEDIUM);
    field->addChild(text);
    m_entries[entry]->draw(*field, width, entryHeight());
}

// --- Life ---

void SendMoneySecureCodeItem::updateInput()
{
    setActive(m_isActive, m_top);
    // These faces exist from construct() on, so they must be kept from taking input while
    // protection is off.
    setActive(m_isActive && m_isON, m_entries[First], m_entries[Repetition], m_showPass);
}

void SendMoneySecureCodeItem::activate()
{
    m_isActive = true;
    updateInput();
}

void SendMoneySecureCodeItem::deactivate()
{
    m_isActive = false;
    updateInput();
    // Else the repetition dialog could open after the user has left the form.
    Delayed::cancel(bind<&SendMoneySecureCodeItem::enterRepetition>(this));
}

void SendMoneySecureCodeItem::dispose()
{
    // From here on draw() and onEntered() return at once, so a late answer of a dialog changes
    // nothing.
    m_isDisposed = true;
    setON(false);
    Delayed::cancel(bind<&SendMoneySecureCodeItem::enterRepetition>(this));
    // Each face is named here because three of them are children only once draw() has run with
    // protection on.
    for (const auto& face : {m_top, m_entries[First], m_entries[Repetition], m_showPass})
        face->dispose();
}
