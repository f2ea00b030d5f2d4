/*
 * Builds the bar for chat messages out of text fields and keeps it above the keyboard or the home
 * mark. Presses arrive in onPress(), which sends text, opens a menu or a picker, or records a
 * voice; the results leave through onEvent as a code and a level. layOut() computes all places
 * from the field's text, the stage's size and the keyboard's height, so it has to run before
 * tell() reports where the view stands. A timer watches the keyboard and the stage's size while
 * the view is shown.
 */
#include "platform/simulator/InputView.h"

#include "platform/Clock.h"
#include "platform/Delayed.h"
#include "platform/Device.h"
#include "platform/MediaAccess.h"
#include "platform/Nodes.h"
#include "platform/Pixels.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/simulator/Gallery.h"
#include "platform/simulator/PhoneLook.h"
#include "platform/simulator/PhoneMenu.h"
#include "platform/simulator/PhonePictures.h"
#include "platform/simulator/PhoneWords.h"
#include "platform/simulator/SoundRecorder.h"
#include "utils/Json.h"

#include <QFile>
#include <QJsonObject>

namespace {
constexpr const char* video = "video"; // no level of the app's: the view sends it itself

// The app has no words for these.
constexpr const char* videoPicture = "🎬";
constexpr const char* stickerPicture = "😊";
constexpr const char* voicePicture = "🎤";
constexpr const char* stopPicture = "⏹";
constexpr const char* sendWord = "record.video.view.send";

// The level has two uses: it names the row's title in the menu, by which onPress() finds the row
// again, and it is what attach() passes on.
struct Attachment {
    const char* word;
    const char* level;
    bool isPayment = false;
};

constexpr Attachment attachments[] = {
    {"attach.view.makePhoto", "makePhoto"},
    {"attach.view.photoGallery", "photoGallery"},
    {videoPicture, video},
    {"attach.view.sendVoice", "puzzle"},
    {"attach.view.sendMoney", "sendMoney", true},
    {"attach.view.sendInvoice", "invoice", true},
    {"attach.view.sendGift", "sendGiftWithValue5", true},
};

struct StickerRow {
    int id;
    const char* name;
};

// GROUP lines vanish and each STICKER line leaves its id and figure. The order matters:
// chooseSticker() takes the chosen menu row as an index into this table.
constexpr StickerRow stickers[] = {
#define GROUP(...)
#define STICKER(id, version, figure, accent) {id, figure},
#include "sys/stickerManager/stickers.def"
#undef STICKER
#undef GROUP
};
}

int InputView::usualHeight() { return int(44 * PhoneLook::point()); }

void InputView::construct()
{
    m_attach = PhoneLook::makeText("+", PhoneLook::accent);
    m_stickers = PhoneLook::makeText(stickerPicture, PhoneLook::accent);
    m_voice = PhoneLook::makeText(voicePicture, PhoneLook::accent);
    m_send = PhoneLook::makeText(PhoneWords::of(sendWord), PhoneLook::accent);
    m_placeholder = PhoneLook::makeText({}, PhoneLook::edge);
    // It shares its place with the field, and a press there is meant for the field.
    m_placeholder->setTakesPointer(false);
    m_field = PhoneLook::makeText({}, 0);
    m_field->setAutoSize(AutoSize::None);
    m_field->setMultiline(true);
    m_field->setWordWrap(true);
    m_field->setEditing({.editable = true, .selectable = true});
    // Two separate signals: a change of the text is told to the app, while a change of the shown
    // text only makes the view measure itself again.
    m_field->onChange().add(bind<&InputView::onTyped>(this));
    m_field->onShownText().add(bind<&InputView::grow>(this));
    m_menu = make<Sprite>();
    m_menu->setVisible(false);
    m_veil = make<Sprite>();
    for (const auto& part : Nodes {m_attach, m_stickers, m_voice, m_send, m_placeholder, m_field, m_menu, m_veil})
        addChild(part);
    addPointer(PointerKind::Down, bind<&InputView::onPress>(this));
}

// The order counts. The buttons are placed from the right edge, the field gets the width between
// them, and only then can the height be computed, because wrapped text gets taller as the field
// gets narrower. The view's own position comes last, as it depends on that height.
void InputView::layOut()
{
    m_stageSize = Stage::current()->size();
    const int width = m_stageSize.width();
    const double margin = 10 * PhoneLook::point();
    const double textY = (usualHeight() - m_send->height()) / 2;
    const bool isEmpty = m_field->isBlank();
    const auto placeBefore = [&](const std::shared_ptr<TextField>& text, double right) {
        text->setPosition(right - text->width() - margin, textY);
    };
    // Send and voice share the right edge, as at most one of them is visible: send with text,
    // voice without. The stickers stand left of the voice, or take the edge themselves where
    // nothing can be attached.
    placeBefore(m_send, width);
    placeBefore(m_voice, width);
    placeBefore(m_stickers, m_attach->visible() ? m_voice->x() : width);
    m_send->setVisible(!isEmpty);
    m_voice->setVisible(isEmpty && m_attach->visible());
    m_stickers->setVisible(isEmpty);
    m_attach->setPosition(margin, textY);
    m_field->setPosition(m_attach->x() + m_attach->width() + margin, textY);
    m_field->setWidth((isEmpty ? m_stickers : m_send)->x() - m_field->x() - margin);
    m_placeholder->setPosition(m_field->x(), textY);
    m_placeholder->setVisible(isEmpty);

    m_height = ownHeight();
    // One line's height plus whatever the view has grown beyond its usual height.
    m_field->setHeight(m_send->height() + m_height - usualHeight());
    PhoneLook::paintGround(*this, width, m_height + PhoneLook::homeMarkRoom());
    setPosition(0, m_stageSize.height() - m_height - roomBelow());
}

// The larger of the two and not their sum, as an open keyboard covers the home mark's room.
int InputView::roomBelow() const { return std::max(m_keyboard, PhoneLook::homeMarkRoom()); }

// With a usual height of 44, a line of 20 and text 56 high, 44 + (56 + 4 - 20) = 84 is wanted. On
// a stage of 800 with 300 below and the highest y at 420, only 80 are left, so 80 it is. The usual
// height is kept even where less room remains.
int InputView::ownHeight() const
{
    const double wanted = usualHeight() + std::max(0.0, m_field->textHeight() + 4 - m_send->height());
    const double most = m_stageSize.height() - roomBelow() - m_highestY;
    return int(std::max<double>(usualHeight(), std::min(wanted, most)));
}

void InputView::show(const QString& placeholder)
{
    m_placeholder->setText(placeholder);
    m_send->setText(PhoneWords::of(sendWord)); // the language may be another one by now
    Stage* stage = Stage::current();
    stage->addChild(shared(this));
    m_following.setCallback(bind<&InputView::follow>(this));
    m_following.start();
    // Read before the layout, so that a keyboard which is already open lifts the view at once and
    // follow() doesn't take it for a change.
    m_keyboard = stage->keyboardHeight();
    layOut();
    onEvent("inputView", "didShow");
    tell("inputViewHeightChangeEnd", {});
}

void InputView::hide()
{
    m_following.stop();
    m_menu->setVisible(false);
    // A running record is dropped here without being sent, as sendVoice() is only reached from
    // toggleVoice().
    m_recorder.reset();
    m_voice->setText(voicePicture);
    // The app has taken what was typed, and puts it back when the same chat returns.
    m_field->setText({});
    // Another field that has the focus keeps it, and its keyboard.
    if (Stage::current()->focus() == m_field)
        Stage::current()->setFocus(nullptr); // the keyboard goes with it
    removeFromParent();
}

// The keyboard opens, closes or changes its height, or the phone is turned.
void InputView::follow()
{
    const Stage& stage = *Stage::current();
    if (stage.keyboardHeight() == m_keyboard && stage.size() == m_stageSize)
        return;
    // A turned phone is reported in the same way: which pair of events goes out depends only on
    // whether a keyboard is open now.
    m_keyboard = stage.keyboardHeight();
    layOut();
    // The view stands in its new place at once, as does the keyboard.
    tell(m_keyboard > 0 ? "inputViewKeyboardShowStart" : "inputViewKeyboardHideStart", {{"duration", 0}});
    tell(m_keyboard > 0 ? "inputViewKeyboardShowEnd" : "inputViewKeyboardHideEnd", {});
}

void InputView::grow()
{
    const int before = m_height;
    layOut();
    // A hidden view takes its new height silently; a shown one tells the app only if the height
    // really differs.
    if (m_height == before || !isShown())
        return;
    tell("inputViewHeightChangeStart", {{"duration", 0}});
    tell("inputViewHeightChangeEnd", {});
}

// Adds the place to whatever the event carries. y() and m_height are those of the last layOut().
void InputView::tell(const char* code, const QJsonObject& level)
{
    QJsonObject place = level;
    place["inputViewY"] = y();
    place["inputViewHeight"] = m_height;
    onEvent(code, Json::write(place));
}

void InputView::onPress(PointerEvent& event)
{
    // The app's own stage does not hear of it.
    event.stop();
    const auto attachment = std::find_if(std::begin(attachments), std::end(attachments),
        [&event](const Attachment& row) { return event.target->name == row.level; });
    // The plus is left out because toggleMenu() turns the visibility round: closed here first, an
    // open menu would open again.
    if (event.target != m_attach)
        m_menu->setVisible(false);
    // A press on the field matches none of these and just closes the menu; the last case is the
    // bare ground of the view.
    if (event.target == m_send)
        send();
    else if (event.target == m_attach)
        toggleMenu();
    else if (event.target == m_stickers)
        chooseSticker();
    else if (event.target == m_voice)
        toggleVoice();
    else if (attachment != std::end(attachments))
        attach(attachment->level);
    else if (event.target.get() == this)
        onEvent("didTapOnView", Json::write(QJsonObject {{"x", event.stage.x()}, {"y", event.stage.y()}}));
}

// The rows are made anew each time, so they follow the present language and m_isPayable.
void InputView::toggleMenu()
{
    m_menu->setVisible(!m_menu->visible());
    m_menu->removeChildren();
    const double row = usualHeight();
    for (const Attachment& attachment : attachments) {
        if (attachment.isPayment && !m_isPayable)
            continue;
        const auto title = PhoneLook::makeText(PhoneWords::of(attachment.word), PhoneLook::accent);
        title->name = attachment.level;
        // The title isn't a child yet, so the count is that of the rows above it, and payments
        // left out leave no gap.
        title->setPosition(m_field->x(), m_menu->childCount() * row + m_field->y());
        m_menu->addChild(title);
    }
    PhoneLook::paintGround(*m_menu, Stage::current()->size().width(), row * m_menu->childCount());
    // Negative, so the menu stands on the view's upper edge: four rows of 44 begin at -176.
    m_menu->setY(-row * m_menu->childCount());
}

void InputView::attach(const QString& level)
{
    m_menu->setVisible(false);
    if (level == QLatin1String(video))
        chooseVideo();
    else
        onEvent("inputViewAttach", level);
}

void InputView::chooseSticker()
{
    std::vector<PhoneMenu::Row> rows;
    for (const StickerRow& sticker : stickers)
        rows.push_back({sticker.name});
    // The answer comes later; the captured pointer keeps the view alive until then.
    PhoneMenu::open({.title = stickerPicture, .rows = rows, .answer = [self = shared(this)](int row) {
                         if (row != PhoneMenu::none)
                             self->onEvent("inputViewSticker", "id_" + QString::number(stickers[row].id));
                     }});
}

void InputView::chooseVideo()
{
    PhonePictures::choose(PicturePicker::Gallery, true, [self = shared(this)](const QString& path) {
        // Pictures can be chosen in the gallery too, but only a video goes on from here.
        if (!Gallery::isVideo(path))
            return;
        const QJsonObject picked {{"video", "file://" + path}, {"pre_video", "file://" + path}, {"duration", 1},
            {"preview", Gallery::videoPreview()}, {"id", QString::number(Clock::unixMilliseconds())}};
        self->onEvent("didPickVideo", Json::write(picked));
    });
}

// The first press begins a record, the second one sends it.
void InputView::toggleVoice()
{
    // The exchange empties m_recorder, and the old one is let go before the body runs, so the
    // record has ended when sendVoice() looks for its file.
    if (std::exchange(m_recorder, nullptr)) {
        m_voice->setText(voicePicture);
        sendVoice();
        return;
    }
    MediaAccess::ask(MediaAccess::Microphone, [self = shared(this)](MediaAccess::State state) {
        // The user may answer after the view was hidden; then no record begins.
        if (state != MediaAccess::Granted || !self->isShown())
            return;
        // The start serves twice, for the file's name and for the duration.
        self->m_voiceStart = Clock::unixMilliseconds();
        self->m_voiceFile = Device::cacheFolder() + "/voice" + QString::number(self->m_voiceStart) + ".wav";
        self->m_recorder = make<SoundRecorder>(self->m_voiceFile);
        self->m_voice->setText(stopPicture);
        self->layOut();
    });
}

void InputView::sendVoice()
{
    layOut();
    // The recorder writes its file beside the app.
    if (!QFile::exists(m_voiceFile)) {
        // Asks again one frame later, for as long as the file isn't there.
        Delayed::frames(1, bind<&InputView::sendVoice>(this));
        return;
    }
    // Whole seconds, rounded down but at least 1: 400 ms give 1, 2900 ms give 2. The wait for the
    // file counts as well.
    const qint64 seconds = std::max<qint64>(1, (Clock::unixMilliseconds() - m_voiceStart) / 1000);
    onEvent("didRecordVoice", Json::write(QJsonObject {{"url", m_voiceFile}, {"duration", seconds}}));
}

// The event doesn't carry the words; text() returns them.
void InputView::onTyped() { onEvent("inputView", "didChangeText"); }

void InputView::send()
{
    // Taken before the field is emptied. The event goes out last, so whoever handles it finds the
    // view ready for the next message.
    const QString message = text();
    setText({});
    if (m_keyboard > 0) // the press took the focus; the next words follow
        Stage::current()->setFocus(m_field);
    onEvent("inputViewSend", Json::write(QJsonObject {{"message", message}}));
}

QString InputView::text() const
{
    m_field->settle();
    return m_field->text();
}

void InputView::setText(const QString& text)
{
    m_field->setText(text);
    // An empty selection behind the last character puts the caret there: 5 to 5 for "hello".
    m_field->select(int(text.size()), int(text.size()));
}

void InputView::edit(const QString& text)
{
    setText(text);
    // The keyboard that this opens is noticed by follow() at a later tick, which then moves the
    // view.
    Stage::current()->setFocus(m_field);
}

// Where nothing can be attached, nobody takes a voice either.
void InputView::setAttachable(bool attachable)
{
    // This visibility is the only record of the setting; layOut() reads it to place the voice and
    // the stickers.
    m_attach->setVisible(attachable);
    layOut();
}

// Counts from the next opening of the menu; one that is open keeps its rows.
void InputView::setPayable(bool payable) { m_isPayable = payable; }

void InputView::setHighestY(double y)
{
    m_highestY = y;
    // A new limit can shrink or grow the view, and grow() tells the app if it does.
    grow();
}

void InputView::setVeil(Rgb colour, double alpha)
{
    // Cleared first, or each call would lay one more veil over the last and darken it.
    m_veil->graphics().clear();
    if (alpha <= 0)
        return;
    m_veil->graphics().fillRect(
        0, 0, Stage::current()->size().width(), m_height + PhoneLook::homeMarkRoom(), colour, alpha);
}

std::shared_ptr<Pixels> InputView::picture()
{
    // A view that was not shown yet has height 0 until it is laid out.
    layOut();
    const auto pixels = make<Pixels>(Stage::current()->size().width(), m_height);
    pixels->draw(*this);
    return pixels;
}

std::shared_ptr<Pixels> InputView::pictureWith(const QString& placeholder)
{
    // A fresh view that doesn't join the stage, so the user's own text is neither in the picture
    // nor disturbed.
    const auto empty = make<InputView>();
    empty->m_placeholder->setText(placeholder);
    return empty->picture();
}
