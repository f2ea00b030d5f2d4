#include "screens/chatInput/ChatInputIOS.h"

#include "Config.h"
#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"
#include "data/LocalSoundFileData.h"
#include "data/screenAction/customActions/AddInvoiceAction.h"
#include "data/screenAction/customActions/CreatePuzzleAction.h"
#include "data/screenAction/customActions/SendMoneyAction.h"
#include "gui/lightbox/UI.h"
#include "platform/Delayed.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/Tween.h"
#include "sys/Gifts.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/echo/echo.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/pointerManager/waitForFinger.h"
#include "sys/theme/AppTheme.h"
#include "type/GiftType.h"
#include "utils/Convert.h"
#include "utils/Json.h"
#include "utils/joinedLines.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/ChatVO.h"
#include "vo/QuestionVO.h"

namespace {
constexpr double framesToSettle = 10;
constexpr int framesUntilEdit = 2; // a dialog may just be closing
constexpr double veil = 0.5;
constexpr const char* stickerVersion = "1";

struct GiftEntry {
    const char* name;
    int type;
};

// Each name is the entry that arrives with inputViewAttach; onAttach looks it up here and starts
// the gift of that type.
constexpr GiftEntry giftEntries[] {
    {"sendGiftWithValue1", GiftType::GIFT_1},
    {"sendGiftWithValue5", GiftType::GIFT_5},
    {"sendGiftWithValue10", GiftType::GIFT_10},
    {"sendGiftWithValue25", GiftType::GIFT_25},
    {"sendGiftWithValue50", GiftType::GIFT_50},
    {"sendGiftWithValueXXX", GiftType::GIFT_X},
};

// Who asks or answers without a name keeps it, also on the phone's own view.
IosChatUser openChat()
{
    const auto chat = ChatManager::getCurrentChat();
    const auto question = chat ? chat->getQuestion() : nullptr;
    // No open chat gives the same empty user as an incognito question. A chat without a question
    // keeps its avatar and title.
    if (!chat || (question && question->incognito()))
        return {};
    return {.avatar = chat->avatar(), .name = chat->title()};
}

PhotoGaleryManager::Pick pickForOpenChat()
{
    const auto chat = ChatManager::getCurrentChat();
    // The picker starts even when no chat is open; the uid is then a null string.
    return {.showLightBox = true, .chatUID = chat ? chat->uid() : QString()};
}

std::shared_ptr<MorvaneExtension> phone() { return MobileGui::mte; }
}

// --- Life ---

void ChatInputIOS::construct()
{
    m_snapshot = make<Picture>();
    addChild(m_snapshot);
    if (phone()) {
        phone()->onStatus().add(bind<&ChatInputIOS::onStatus>(this));
        m_snapshot->setBitmap(phone()->inputViewSnapshot(m_placeholder, m_snapshotType));
    }
    // The top of the closed bar: with a stage of 800, a bar of 100 and an offset of 34 it stands
    // at 666. Without the extension the bar counts as 0.
    setY(Stage::current()->height() - getStartHeight() - Config::APPLE_BOTTOM_OFFSET());
    paintGround();
}

void ChatInputIOS::activate()
{
    if (phone())
        phone()->inputViewHideOverlayView();
}

void ChatInputIOS::deactivate()
{
    // The phone's view lies above all that the app draws, so the phone itself must lay the white
    // overlay on it; activate() takes it off again.
    if (phone())
        phone()->inputViewShowOverlayView(AppTheme::WHITE, veil);
}

void ChatInputIOS::dispose()
{
    if (m_isDisposed)
        return;
    m_isDisposed = true;
    m_onSend = nullptr;
    // A show or an edit may still wait for its frame, and a tween may be running; none of them may
    // reach this object once it is taken apart.
    Delayed::cancel(bind<&ChatInputIOS::showView>(this));
    Delayed::cancel(bind<&ChatInputIOS::editText>(this));
    Tween::stop(this);
    if (phone()) {
        phone()->onStatus().remove(bind<&ChatInputIOS::onStatus>(this));
        phone()->resetInputViewSnapshot();
        // The next chat may have its view up by now.
        if (m_isShown)
            hideView();
    }
    m_isShown = false;
    UI::destroy(m_snapshot);
    removeFromParent();
}

// --- Shown and hidden ---

// The phone forgets with each set-up what was turned off.
void ChatInputIOS::setUpView()
{
    phone()->inputViewSetup();
    // Switched on first and off again below if blocked, so the outcome does not hang on what an
    // earlier set-up left behind.
    phone()->inputViewEnableAttachButton();
    if (!m_hasPayButton)
        phone()->inputViewDisablePayButton();
    if (!m_hasAttachments)
        phone()->inputViewDisableAttachButton();
}

void ChatInputIOS::show(const QString& placeholder)
{
    // Only a null placeholder keeps the former one; an empty string replaces it.
    if (!placeholder.isNull())
        m_placeholder = placeholder;
    // Done even when the view is already up, so a repeated show() sets the phone up anew but does
    // not schedule showView a second time.
    if (phone())
        setUpView();
    if (m_isShown)
        return;
    // Several calls within one frame leave a single showView waiting, and a hide() before that
    // frame takes it back.
    Delayed::cancel(bind<&ChatInputIOS::showView>(this));
    Delayed::frames(1, bind<&ChatInputIOS::showView>(this));
    paintGround();
}

void ChatInputIOS::showView()
{
    if (!phone())
        return;
    // From here on value() asks the phone, and view events are let through by onStatus. m_text is
    // handed over below and left empty.
    m_isShown = true;
    phone()->inputViewShow(openChat(), m_placeholder);
    if (!m_hasPayButton)
        phone()->inputViewDisablePayButton();
    if (!m_hasAttachments)
        phone()->inputViewDisableAttachButton();
    // Also an empty one: what was typed for somebody else must not stand here.
    phone()->inputViewSetText(std::exchange(m_text, {}));
}

void ChatInputIOS::hide()
{
    // Comes before the check, since a show() of this same frame has not set m_isShown yet and
    // would otherwise still bring the view up.
    Delayed::cancel(bind<&ChatInputIOS::showView>(this));
    if (!m_isShown)
        return;
    // The order matters: the typed text and the picture can be taken only from a live view, and
    // showBG() returns early once m_isShown is false. The view itself goes last, with its picture
    // already in place.
    m_text = phone()->typedText();
    showBG();
    m_isShown = false;
    hideView();
}

void ChatInputIOS::hideView()
{
    phone()->inputViewHide();
    MobileGui::setSoftKeyboardY(0);
}

// Before the view was shown, or after it was hidden, this only brings back the picture taken last.
// With the view up it takes a fresh one; if the phone gives none, the old picture stays.
void ChatInputIOS::showBG()
{
    m_snapshot->setVisible(true);
    paintGround();
    if (!m_isShown)
        return;
    if (const auto picture = phone()->snapshotOfCurrentInputView())
        UI::replaceBitmap(*m_snapshot, picture);
    // The view's keyboard goes with it; a view without one stands where it did.
    Tween::stop(this);
    // Larger y is lower. With a stage of 800, a picture of 100 and an offset of 34, a bar lifted
    // to 400 drops to 666, while one at 700 stays there.
    setY(std::max(y(), Stage::current()->height() - m_snapshot->height() - Config::APPLE_BOTTOM_OFFSET()));
    S_HEIGHT_CHANGED.invoke();
}

void ChatInputIOS::hideBackground()
{
    m_snapshot->setVisible(false);
    // While the view is up the white ground stays behind it.
    if (!m_isShown)
        graphics().clear();
}

void ChatInputIOS::paintGround()
{
    graphics().clear();
    graphics().fillRect(0, 0, Stage::current()->width(), 6 * Config::FINGER_SIZE(), AppTheme::WHITE);
}

// --- What it offers ---

int ChatInputIOS::getStartHeight() const { return phone() ? int(phone()->inputViewInitialHeightInPixels()) : 0; }

void ChatInputIOS::setMaxTopY(int y)
{
    // Remembered because onViewStatus gives it to the phone again each time the view reports that
    // it did show.
    m_highestY = y;
    if (phone())
        phone()->inputViewSetMaxTopY(y);
}

void ChatInputIOS::initButtons(bool showPayButtons)
{
    // The button counts as present from the start, so a first call with true does nothing.
    if (showPayButtons == m_hasPayButton)
        return;
    m_hasPayButton = showPayButtons;
    if (phone())
        showPayButtons ? phone()->inputViewEnablePayButton() : phone()->inputViewDisablePayButton();
}

void ChatInputIOS::blockExtraFunctions()
{
    // Nothing here sets this back to true: each set-up and showing turns the button off again, and
    // onAttach ignores entries that still arrive.
    m_hasAttachments = false;
    if (phone())
        phone()->inputViewDisableAttachButton();
}

QString ChatInputIOS::value() const
{
    // A waiting edit comes first, since it is about to replace what the view or m_text holds.
    if (m_editedText)
        return *m_editedText;
    return m_isShown ? phone()->typedText() : m_text;
}

void ChatInputIOS::setValue(const QString& text)
{
    // The last call wins: it replaces the waiting text and starts the two frames afresh. If the
    // view is hidden by then, editText puts the text into m_text.
    m_editedText = text;
    Delayed::cancel(bind<&ChatInputIOS::editText>(this));
    Delayed::frames(framesUntilEdit, bind<&ChatInputIOS::editText>(this));
}

void ChatInputIOS::restore(const QString& text)
{
    // The restored text goes in front of what value() finds. It is set at once and not through
    // inputViewEditMessage, as this text only waits for the user.
    const QString whole = joinedLines(text, value());
    if (m_isShown)
        phone()->inputViewSetText(whole);
    else
        m_text = whole;
}

void ChatInputIOS::editText()
{
    // Emptying m_editedText lets value() read the view or m_text again.
    const QString text = std::exchange(m_editedText, std::nullopt).value_or(QString());
    if (m_isShown)
        phone()->inputViewEditMessage(text);
    else
        m_text = text;
}

// --- What the phone tells ---

void ChatInputIOS::onStatus(const StatusEvent& event)
{
    // Some levels are plain words and not JSON, so the sticker, attachment and view handlers also
    // get the raw event.level to compare or split.
    const QJsonObject level = Json::parse(event.level).toObject();
    // What the user has sent counts, also when something hides the view at that moment.
    if (event.code == "inputViewSend")
        onText(level["message"].toString().trimmed());
    else if (event.code == "didRecordVoice")
        onVoice(level);
    else if (event.code == "inputViewSticker")
        onSticker(event.level);
    else if (m_isShown)
        onViewStatus(event, level);
}

void ChatInputIOS::onViewStatus(const StatusEvent& event, const QJsonObject& level)
{
    if (event.code == "inputView" && event.level == "didChangeText") {
        // Runs at each change of the text; the notice limits itself to one in five seconds.
        m_notice.send();
    } else if (event.code == "inputView" && event.level == "didShow") {
        phone()->inputViewSetMaxTopY(m_highestY);
        m_snapshot->setVisible(false);
    } else if (event.code == "inputViewHeightChangeStart" || event.code == "inputViewKeyboardShowStart"
        || event.code == "inputViewKeyboardHideStart") {
        onMoving(level);
    } else if (event.code == "inputViewHeightChangeEnd" || event.code == "inputViewKeyboardShowEnd"
        || event.code == "inputViewKeyboardHideEnd") {
        onMoved(level);
    } else if (event.code == "inputViewAttach") {
        onAttach(event.level);
    }
}

void ChatInputIOS::onMoving(const QJsonObject& place)
{
    // Seconds become frames: 0.25 at 60 frames a second gives 15.
    glideTo(place, Convert::toNumber(place["duration"]) * Stage::current()->frameRate());
}

void ChatInputIOS::onMoved(const QJsonObject& place)
{
    m_snapshot->setVisible(false);
    // The end event carries a place too. If the bar already stands there, glide() only stops;
    // otherwise it covers the rest in ten frames.
    glideTo(place, framesToSettle);
}

void ChatInputIOS::glideTo(const QJsonObject& place, double frames)
{
    // A field that is missing or no number leaves the height as it was. Without a y the height
    // alone is taken over and nothing moves.
    if (place["inputViewHeight"].isDouble())
        m_height = place["inputViewHeight"].toInt();
    if (!place["inputViewY"].isDouble())
        return;
    m_goal = place["inputViewY"].toDouble();
    // A negative count becomes 0. So does NaN, because the comparison fails and std::max then
    // returns its first argument.
    m_framesToGoal = std::max(0.0, frames);
    MobileGui::setSoftKeyboardY(m_goal);
    glide();
}

// The messages move with it.
void ChatInputIOS::glide()
{
    // waitForFinger gets glide() itself as its callback, which is why goal and frames are kept in
    // members: a later run heads for the newest goal and checks again that the view is still up.
    if (m_isDisposed || !m_isShown || waitForFinger(bind<&ChatInputIOS::glide>(this)))
        return;
    // Stopped before the comparison, or a tween towards an older goal would carry the bar away
    // from a y that is right already.
    Tween::stop(this);
    if (m_goal == y())
        return;
    Tween::to(shared(this), {.time = m_framesToGoal, .inFrames = true, .y = m_goal, .onStep = bound(this, [this] {
                                 S_HEIGHT_CHANGED.invoke();
                             })});
}

// With no callback, or one that answers false, the text goes back through setValue(). The caller
// has trimmed it, so a message of blanks alone ends here.
void ChatInputIOS::onText(const QString& text)
{
    // The view is empty already.
    if (!text.isEmpty() && (!m_onSend || !m_onSend({.text = text})))
        setValue(text);
}

void ChatInputIOS::onVoice(const QJsonObject& voice)
{
    const QString url = voice["url"].toString();
    // Both url and duration must be present, or the recording is dropped. The duration loses its
    // fraction: 3.7 becomes 3.
    if (!url.isEmpty() && voice.contains("duration") && m_onSend)
        m_onSend({.voice = make<LocalSoundFileData>(url, int(Convert::toNumber(voice["duration"])))});
}

void ChatInputIOS::onSticker(const QString& level)
{
    // Exactly one "id_" is expected: "id_12" splits into an empty part and "12", and the data
    // becomes "12,1". None gives one part and two give three, and both are logged and dropped.
    const QStringList parts = level.split("id_");
    if (parts.size() != 2) {
        echo("ChatInputIOS", "onStatus", "ERROR: WRONG DATA", true);
        return;
    }
    if (m_takesStickers && m_onSend)
        m_onSend({.text
            = ChatSystemMsgVO::write({{"title", "Sent a sticker"}, {"additionalData", parts[1] + ',' + stickerVersion},
                {"type", ChatSystemMsgVO::TYPE_STICKER}, {"method", "stickerSent"}})});
}

void ChatInputIOS::onAttach(const QString& entry)
{
    if (!m_hasAttachments)
        return;
    echo("ChatInputIOS", "inputViewAttach", entry);
    if (entry == "sendMoney")
        make<SendMoneyAction>()->execute();
    else if (entry == "invoice")
        make<AddInvoiceAction>()->execute();
    else if (entry == "puzzle")
        make<CreatePuzzleAction>()->execute();
    else if (entry == "photoGallery")
        PhotoGaleryManager::takeImage(pickForOpenChat());
    else if (entry == "makePhoto")
        PhotoGaleryManager::takeCamera(pickForOpenChat());
    // Searched for each entry. The names differ from those above, so at most one action starts.
    const auto gift
        = std::ranges::find_if(giftEntries, [&](const GiftEntry& each) { return entry == QLatin1String(each.name); });
    if (gift != std::end(giftEntries))
        Gifts::startGift(gift->type);
}
