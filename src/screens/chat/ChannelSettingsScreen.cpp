/*
 * Edits a channel's title, description, mode, notifications, bots and pictures, and closes it.
 * Title and description change in the shared ChatVO at once and are then sent; a refusal puts the
 * earlier text back through settled(). The mode changes only when the server's event arrives. A
 * new picture passes through a sequence of steps while the screen is locked, and its result is
 * written to the channel and shown in its row. Changes made elsewhere come in through
 * onSettingsChanged() and redraw what they concern.
 */
#include "screens/chat/ChannelSettingsScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "data/Value.h"
#include "data/screenAction/ActionsSequence.h"
#include "data/screenAction/customActions/UpdateChannelSettingsAction.h"
#include "data/screenAction/customActions/UploadChannelAvatarAction.h"
#include "data/screenAction/customActions/UploadPublicImageAction.h"
#include "gui/components/Preloader.h"
#include "gui/components/SettingsColumn.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "gui/lightbox/UI.h"
#include "gui/tools/ImagePreviewCrop.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/actions/CropImageAction.h"
#include "screens/actions/SelectImageAction.h"
#include "screens/chat/ChatEndWatch.h"
#include "screens/chat/PushSwitch.h"
#include "screens/chat/chatOrHome.h"
#include "screens/chat/leaveChat.h"
#include "sys/auth/Auth.h"
#include "sys/auth/inThisSession.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/crypter/Base64Modified.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/ifAgreed.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "sys/ws/ChannelUpdate.h"
#include "type/Screens.h"
#include "utils/Urls.h"
#include "vo/ChatVO.h"
#include "vo/screen/ChatPickerData.h"
#include "vo/screen/ChatScreenData.h"
#include "vo/screen/ChatSettingsData.h"

namespace {
struct PictureSize {
    int width;
    int height;
    double ratio; // height / width
};
constexpr PictureSize avatarSize {200, 200, 1};
// 2400 / 1242 is about 1.932, rounded here to 1.93.
constexpr PictureSize backgroundSize {1242, 2400, 1.93};

double thumbnailRadius() { return Config::fingers(0.35); }

// The one that a call took away while the user cut it, or a new one.
void addPicture(ActionsSequence& steps, const PictureSize& size, const QString& purpose)
{
    const auto crop = make<CropImageAction>(size.width, size.height, size.ratio, purpose);
    // The purpose is the key: an interrupted crop with the same one continues with its picture,
    // and the step of selecting an image is left out.
    if (const auto picture = ImagePreviewCrop::takeInterrupted(purpose))
        crop->setData(picture);
    else
        steps.addAction(make<SelectImageAction>());
    steps.addAction(crop);
}

// What to show after the server's answer: a refusal takes back what was sent, but nothing that was written since.
QString settled(std::optional<QString>& kept, const QString& sent, const QString& shown, bool success)
{
    // An accepted text becomes the one to fall back on. If it is also the one shown, nothing is
    // pending and the line below empties kept.
    if (success)
        kept = sent;
    // Say the title is A, and B and then C are sent before any answer, so kept is A. If B is
    // refused, C is shown, so C and kept stay; if C is refused too, A returns and kept is emptied.
    // Had B been accepted, a refusal of C would bring back B.
    return shown == sent ? std::exchange(kept, std::nullopt).value_or(shown) : shown;
}

// The address is stored in the channel and passed to ChannelsManager, so it is built with
// NO_SESSION instead of the user's own session.
QString publicFile(const QString& uid) { return Urls::file(Config::URL_PHP_CORE_SERVER_FILE(), Auth::NO_SESSION, uid); }
}

// Such a channel gets no title, description, avatar or closing row, so the code that deals with
// the title field or the avatar row has to allow for their absence.
bool ChannelSettingsScreen::isQuestion() const { return !m_channel->questionID().isEmpty(); }

// --- Building ---

void ChannelSettingsScreen::createView()
{
    ChannelFormScreen::createView();
    // Added after the form's own children, so it is drawn above them.
    m_spinner = make<Preloader>();
    _view->addChild(m_spinner);
}

void ChannelSettingsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ChannelFormScreen::initScreen(data);
    _params.title = QStringLiteral("Channel settings screen");
    topBar()->setData(Lang::channelSettings);
    m_channel = chatOrHome(dataAs<ChatSettingsData>());
    if (!m_channel)
        return;
    m_endWatch = make<ChatEndWatch>(m_channel);
    addRows();
    hear<ChannelsManager::S_CHANNEL_SETTINGS_UPDATED>(bind<&ChannelSettingsScreen::onSettingsChanged>(this));
    hear<ChannelsManager::S_CHANNEL_MODERATORS_UPDATED>(bind<&ChannelSettingsScreen::onRolesChanged>(this));
}

void ChannelSettingsScreen::addRows()
{
    if (!isQuestion()) {
        // The value is put in before the signal is connected, so filling the field does not count
        // as an edit.
        addTitle()->setValue(m_channel->title());
        title()->S_CHANGED.add(bind<&ChannelSettingsScreen::onTitleEdited>(this));
        addDescription();
    }
    addMode();
    updateMode();
    m_notifications = make<PushSwitch>(*column(), m_channel);
    column()->addRow({.icon = IconId::AddBotIcon,
        .title = Lang::addBotToChat,
        .hasArrow = true,
        .onTap = bind<&ChannelSettingsScreen::addBot>(this)});
    column()->addLine();
    if (!isQuestion()) {
        m_avatar.row = column()->addRow(
            {.title = Lang::channelImage, .onTap = bind<&ChannelSettingsScreen::changeAvatar>(this)});
        // Draws the grey placeholder first; showPicture() starts the load, and onPicture() draws
        // again when it ends.
        drawPicture(m_avatar);
        showPicture(m_avatar, m_channel->avatarURL());
    }
    m_background.row = column()->addRow(
        {.title = Lang::backgroundImage, .onTap = bind<&ChannelSettingsScreen::changeBackground>(this)});
    drawPicture(m_background);
    showPicture(m_background, m_channel->settings.backgroundThumbURL());
    column()->addLine();
    if (!isQuestion())
        column()->addRow({.icon = IconId::LeaveChatIcon,
            .title = Lang::closeChannel,
            .isRed = true,
            .onTap = bind<&ChannelSettingsScreen::askToClose>(this)});
}

void ChannelSettingsScreen::drawView()
{
    ChannelFormScreen::drawView();
    m_spinner->setPosition(_width / 2, _height / 2);
}

// --- Title and description ---

void ChannelSettingsScreen::onTitleEdited()
{
    const QString text = title()->value();
    if (text == m_channel->title())
        return;
    // Keeps the title from before the first unanswered edit: a second edit finds a value here and
    // leaves it alone. It must be read before setTitle() overwrites it.
    m_keptTitle = m_keptTitle.value_or(m_channel->title());
    m_channel->setTitle(text);
    // The answer writes to m_keptTitle, so the callback holds a shared pointer that keeps the
    // screen object alive until then. The object may be disposed of by that time, hence the check
    // before the field is touched.
    const auto done = [=, this, keep = Object::shared(this), channel = m_channel](bool success) {
        channel->setTitle(settled(m_keptTitle, text, channel->title(), success));
        if (success)
            ChannelsManager::channelTitleChanged(channel->uid(), text);
        else if (!_isDisposed)
            title()->updateValue(channel->title());
    };
    ChannelsManager::channelChangeTitle(m_channel->uid(), Base64Modified::encode(text.toUtf8()), done);
}

QString ChannelSettingsScreen::description() const { return m_channel->settings.info; }

void ChannelSettingsScreen::onDescription(const QString& text)
{
    // A reference into the channel's record: assigning to it changes what the rest of the program
    // reads, so the old text is kept first.
    QString& shown = m_channel->settings.info;
    m_keptDescription = m_keptDescription.value_or(shown);
    shown = text;
    const auto done = [=, this, keep = Object::shared(this), channel = m_channel](bool success) {
        // Works as for the title, but the record is reached through the captured channel, because
        // the reference above is not captured. The failure message appears even if the screen has
        // been left.
        channel->settings.info = settled(m_keptDescription, text, channel->settings.info, success);
        if (!success)
            ToastMessage::display(Lang::failedUpdateChannelInfo);
    };
    ChannelsManager::updateChannelSettings(m_channel->uid(), "info", Base64Modified::encode(text.toUtf8()), done);
}

// --- Mode, notifications, bots ---

QString ChannelSettingsScreen::mode() const { return m_channel->settings.mode; }

// The record changes when the server tells everybody.
void ChannelSettingsScreen::onMode(const QString& mode) { ChannelsManager::updateChannelMode(m_channel->uid(), mode); }

void ChannelSettingsScreen::updateMode()
{
    showMode();
    // In owner mode only the owner can change the mode; in other modes the control is enabled.
    // This runs again on each change of mode, so a switch to owner mode disables it for the others
    // while they look at it.
    setModeIsEnabled(mode() != QLatin1String(ChatSettingsRemote::MODE_OWNER) || m_channel->isOwner(Auth::uid()));
}

void ChannelSettingsScreen::addBot()
{
    const auto data = make<ChatPickerData>(m_channel, Lang::addBot);
    MobileGui::setBackToMainScreen(*data);
    MobileGui::changeMainScreen(Screens::SelectBotScreen, data);
}

// --- Pictures ---

void ChannelSettingsScreen::showPicture(PictureRow& row, const QString& url)
{
    // There is no avatar row for a question's channel. An address the row already has is not
    // loaded twice, so repeated events cost nothing.
    if (!row.row || url == row.url)
        return;
    // The load is cancelled by its address, so this has to come before the address is replaced.
    ImageManager::cancelLoad(row.url, bind<&ChannelSettingsScreen::onPicture>(this));
    row.url = url;
    if (!url.isEmpty())
        ImageManager::loadImage(url, bind<&ChannelSettingsScreen::onPicture>(this));
}

void ChannelSettingsScreen::drawPicture(PictureRow& row)
{
    const auto circle = make<Sprite>();
    // The placeholder is twice the radius wide, like the round picture, so the row keeps its shape
    // when the picture arrives.
    if (row.picture)
        ImageManager::drawGraphicCircleImage(circle->graphics(), thumbnailRadius(), row.picture.bitmap());
    else
        UI::drawElipseSquare(
            circle->graphics(), 2 * thumbnailRadius(), thumbnailRadius(), {.color = AppTheme::GREY_SEMI_LIGHT});
    // A copy is changed and set back, which leaves the row's title and its other parts as they
    // were.
    SettingsRow::Content content = row.row->content();
    content.picture = circle;
    row.row->setContent(content);
}

void ChannelSettingsScreen::onPicture(const QString& url, ImageUse& picture, bool success)
{
    for (PictureRow* row : {&m_avatar, &m_background}) {
        // The address tells which row the answer is for. One that a row has since exchanged for
        // another is passed over.
        if (!row->row || row->url != url)
            continue;
        // On success the row takes the picture over and holds it until dispose(). A failure
        // empties it, and the placeholder is drawn.
        row->picture = success ? std::move(picture) : ImageUse();
        drawPicture(*row);
    }
}

void ChannelSettingsScreen::changeAvatar()
{
    const auto steps = make<ActionsSequence>(
        bind<&ChannelSettingsScreen::onAvatar>(this), bind<&ChannelSettingsScreen::onNoPicture>(this));
    // The picture is chosen and cropped before the upload, whose result reaches onAvatar() as the
    // uid of the file.
    addPicture(*steps, avatarSize, purposeOf(m_avatar));
    steps->addAction(make<UploadChannelAvatarAction>(m_channel->uid()));
    upload(steps);
}

void ChannelSettingsScreen::changeBackground()
{
    const auto steps = make<ActionsSequence>(
        bind<&ChannelSettingsScreen::onBackground>(this), bind<&ChannelSettingsScreen::onNoPicture>(this));
    addPicture(*steps, backgroundSize, purposeOf(m_background));
    // The file is uploaded before the channel's setting is updated: the update is given no file
    // here, so it depends on the step before it.
    steps->addAction(make<UploadPublicImageAction>());
    steps->addAction(make<UpdateChannelSettingsAction>(m_channel->uid(), "back"));
    upload(steps);
}

QString ChannelSettingsScreen::purposeOf(const PictureRow& row) const
{
    // The rows are told apart by address, so the member itself must be passed, not a copy. The
    // channel's uid keeps a crop interrupted in one channel from being continued in another.
    return (&row == &m_avatar ? "avatar " : "background ") + m_channel->uid();
}

void ChannelSettingsScreen::upload(const std::shared_ptr<ActionsSequence>& steps)
{
    // Held in a member so that dispose() can end the sequence if the screen goes first.
    m_upload = steps;
    // Comes before execute(), so that a sequence which ends at once still finds the screen locked
    // and can unlock it.
    startWaiting();
    steps->execute();
}

void ChannelSettingsScreen::onAvatar(const std::shared_ptr<Object>& fileUID)
{
    // The result is read before endUpload() disposes of the sequence that delivered it.
    const QString address = publicFile(TextValue::of(fileUID));
    endUpload();
    m_channel->setAvatar(address);
    // The row takes the new address before ChannelsManager is told. If an avatar event follows,
    // showPicture() finds the same address and returns.
    showPicture(m_avatar, m_channel->avatarURL());
    ChannelsManager::channelAvatarChanged(m_channel->uid(), address);
}

void ChannelSettingsScreen::onBackground(const std::shared_ptr<Object>& fileUID)
{
    const QString uid = TextValue::of(fileUID);
    endUpload();
    m_channel->settings.background = uid;
    showPicture(m_background, m_channel->settings.backgroundThumbURL());
    ChannelsManager::channelBackgroundChanged(m_channel->uid(), uid);
}

void ChannelSettingsScreen::onNoPicture(const std::shared_ptr<Object>& reason)
{
    const QString words = TextValue::of(reason);
    endUpload();
    // An empty reason ends the wait without a message.
    if (!words.isEmpty())
        ToastMessage::display(words);
}

void ChannelSettingsScreen::endUpload()
{
    // Called only from the handlers of a sequence, so m_upload is set.
    m_upload->dispose();
    endWaiting();
}

// --- While the server or a picture is waited for ---

void ChannelSettingsScreen::startWaiting()
{
    setIsLocked(true);
    m_spinner->show();
}

void ChannelSettingsScreen::endWaiting()
{
    m_spinner->hide();
    setIsLocked(false);
}

// --- Closing the channel ---

void ChannelSettingsScreen::askToClose()
{
    DialogManager::alert({
        .title = Lang::textConfirm,
        .text = Lang::alertConfirmCloseChannel,
        .buttons = {Lang::textYes.text().toUpper(), Lang::textCancel.text().toUpper()},
        .callback = inThisSession(ifAgreed(answerTo<&ChannelSettingsScreen::close>(this))),
    });
}

void ChannelSettingsScreen::close()
{
    // The confirmation can be answered after the screen has gone.
    if (_isDisposed)
        return;
    // Stays locked until the answer. Only a refusal unlocks it, because success leaves the screen.
    startWaiting();
    ChannelsManager::deleteChannel(m_channel->uid(), answerTo<&ChannelSettingsScreen::onClosed>(this));
}

void ChannelSettingsScreen::onClosed(bool success, const QString& words)
{
    if (_isDisposed)
        return;
    if (!success) {
        endWaiting();
        return ToastMessage::display(words);
    }
    // Dropped before leaving, so that the watch takes no part in an ending this screen handles
    // itself.
    m_endWatch = nullptr;
    // Goes back two steps, past the people screen to what was shown before it, since a closed
    // channel has no people to return to. If either step is missing, null is passed.
    const auto ofPeople = _data ? _data->backScreenData : nullptr;
    leaveChat(ofPeople ? ofPeople->backScreenData : nullptr, 0);
}

// --- What others change ---

void ChannelSettingsScreen::onSettingsChanged(const QString& event, const QString& channelUID)
{
    if (_isDisposing || channelUID != m_channel->uid())
        return;
    // The event brings only its name; the new value is read from the channel's record. A
    // question's channel has no title field, hence the extra check in the last branch.
    if (event == QLatin1String(ChannelUpdate::BACKGROUND_CHANGED))
        showPicture(m_background, m_channel->settings.backgroundThumbURL());
    else if (event == QLatin1String(ChannelUpdate::AVATAR_CHANGED))
        showPicture(m_avatar, m_channel->avatarURL());
    else if (event == QLatin1String(ChannelUpdate::MODE_CHANGED))
        updateMode();
    else if (event == QLatin1String(ChannelUpdate::TITLE_CHANGED) && title())
        title()->updateValue(m_channel->title());
}

void ChannelSettingsScreen::onRolesChanged(const QString& event, const QString& channelUID)
{
    if (_isDisposing || channelUID != m_channel->uid()
        || event != QLatin1String(ChannelsManager::REMOVED_FROM_MODERATORS))
        return;
    // Looks two steps back for the chat this all was opened from. If the data there is not a
    // ChatScreenData, the root screen is shown instead.
    const auto ofPeople = _data ? _data->backScreenData : nullptr;
    const auto ofChat = std::dynamic_pointer_cast<ChatScreenData>(ofPeople ? ofPeople->backScreenData : nullptr);
    if (!ofChat)
        return MobileGui::changeMainScreen(Screens::RootScreen);
    const auto data = make<ChatSettingsData>();
    data->chatId = m_channel->uid();
    data->chatSettings = dataAs<ChatSettingsData>()->chatSettings;
    // The way back from the reader's version leads straight to the chat, leaving out the
    // moderators' screen that the user has just lost.
    data->backScreen = &Screens::ChatScreen;
    data->backScreenData = ofChat;
    MobileGui::changeMainScreen(Screens::ChannelInfoScreen, data);
}

// --- Life ---

void ChannelSettingsScreen::activateScreen()
{
    if (m_channel)
        ChannelFormScreen::activateScreen();
}

void ChannelSettingsScreen::onShowComplete()
{
    ChannelFormScreen::onShowComplete();
    if (!m_channel)
        return;
    // Starting the change again is enough, as addPicture() then takes up the interrupted crop. If
    // both were interrupted, only the avatar is resumed this time.
    if (ImagePreviewCrop::isInterrupted(purposeOf(m_avatar)))
        changeAvatar();
    else if (ImagePreviewCrop::isInterrupted(purposeOf(m_background)))
        changeBackground();
}

// Whoever types a title and leaves by the arrow means it. A closed channel takes none.
void ChannelSettingsScreen::onHide()
{
    // The order of the checks matters: without a channel no rows were added, so title() is null
    // and m_channel is not touched.
    if (title() && ChannelsManager::getChannel(m_channel->uid()))
        title()->finishEditing();
    ChannelFormScreen::onHide();
}

void ChannelSettingsScreen::clearView()
{
    m_spinner->dispose();
    ChannelFormScreen::clearView();
}

void ChannelSettingsScreen::dispose()
{
    if (_isDisposing)
        return;
    m_endWatch = nullptr;
    // Null if no picture was changed while the screen was open.
    if (m_upload)
        m_upload->dispose();
    for (PictureRow* row : {&m_avatar, &m_background}) {
        // The loads call back into this screen, so they are cancelled before it is disposed of,
        // and the pictures it held are released.
        ImageManager::cancelLoad(row->url, bind<&ChannelSettingsScreen::onPicture>(this));
        row->picture.release();
    }
    ChannelFormScreen::dispose();
}
