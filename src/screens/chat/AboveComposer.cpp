/*
 * Stacks the typing notice and the upload rows upwards from a bottom line set by place(), so the
 * children lie at negative heights. Static signals bring both in, and news of another chat is
 * dropped. arrange() works out the stack from m_writing, m_rows and m_fadingRows, and has to run
 * once the notice or the number of rows has changed. A finished row leaves m_rows at once but
 * counts in m_fadingRows until it has faded.
 */
#include "screens/chat/AboveComposer.h"

#include "Config.h"
#include "gui/imagesUploaderStatus/ImagesUploaderStatus.h"
#include "gui/userWriting/UserWriting.h"
#include "platform/Tween.h"
#include "sys/chatManager/OpenChat.h"
#include "sys/imageManager/ImageUploader.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/video/VideoUploader.h"
#include "vo/ChatVO.h"

namespace {
constexpr int fadeFrames = 30;
constexpr int moveFrames = 25;
}

void AboveComposer::construct()
{
    Sprite::construct();
    setTakesPointer(false);
    setChildrenTakePointer(false);
    m_uploads = make<Sprite>();
    m_uploads->setX(Config::MARGIN());
    addChild(m_uploads);
    ChatManager::S_USER_WRITING.add(bind<&AboveComposer::onUserWriting>(this));
    UserWriting::S_USER_WRITING_DISPOSED.add(bind<&AboveComposer::onWritingEnded>(this));
    FileUploader::S_FILE_UPLOAD_STATUS.add(bind<&AboveComposer::onUploadStatus>(this));
}

void AboveComposer::place(int bottom)
{
    setY(bottom);
    arrange();
}

void AboveComposer::arrange()
{
    int bottom = 0;
    // With a margin of 10, a notice 30 high and two rows of 80, the notice stands at -40 and the
    // rows begin at -40 - 10 - 160 = -210.
    if (m_writing) {
        bottom -= Config::MARGIN() + m_writing->getHeight();
        m_writing->view()->setY(bottom);
    }
    const int slots = int(m_rows.size()) + m_fadingRows;
    m_uploads->setY(bottom - Config::MARGIN() - slots * Config::FINGER_SIZE());
}

// --- Typing ---

void AboveComposer::setTextColour(Rgb colour)
{
    // Kept for a notice that onUserWriting() makes later.
    m_textColour = colour;
    if (m_writing)
        m_writing->setTextColor(colour);
}

void AboveComposer::onUserWriting(const ChatManager::Writing& writing)
{
    if (InvoiceManager::isProcessingInvoice() || !OpenChat::is(writing.chatUID))
        return;
    if (!m_writing) {
        m_writing = make<UserWriting>();
        m_writing->setTextColor(m_textColour);
        addChild(m_writing->view());
    }
    m_writing->addUser(writing.userUID);
    arrange();
}

void AboveComposer::onMessageOf(const QString& userUID)
{
    // The notice itself stays until its own signal reaches onWritingEnded().
    if (m_writing)
        m_writing->removeUser(userUID);
}

void AboveComposer::onWritingEnded(const std::shared_ptr<UserWriting>& ended)
{
    // The signal is static, so it may be another notice that has ended.
    if (ended != m_writing)
        return;
    m_writing = nullptr;
    arrange();
}

// --- Uploads ---

void AboveComposer::onChatOpened()
{
    for (const auto& uploader : ImageUploader::getProcessingImages())
        addRow(uploader);
    for (const auto& uploader : VideoUploader::getProcessingVideos())
        addRow(uploader);
}

AboveComposer::Row AboveComposer::rowOf(const Uploader& uploader) const
{
    const auto row = std::ranges::find(m_rows, uploader, &ImagesUploaderStatus::getImgUploader);
    return row == m_rows.end() ? nullptr : *row;
}

void AboveComposer::addRow(const Uploader& uploader)
{
    // A chat may open twice: after its partner became a contact, for one.
    if (rowOf(uploader))
        return;
    const auto row = make<ImagesUploaderStatus>(uploader);
    row->update({});
    // Goes below the rows there are; arrange() then lifts the whole block by one row.
    row->setY(int(m_rows.size()) * Config::FINGER_SIZE());
    m_uploads->addChild(row);
    m_rows.push_back(row);
    arrange();
}

void AboveComposer::onUploadStatus(const QString& status, const Uploader& uploader, const UploadProgress& progress)
{
    if (!OpenChat::is(uploader->getChatUID()))
        return;
    if (status == FileUploader::STATUS_START)
        addRow(uploader);
    // A pointer of its own, not a reference into m_rows: endRow() erases that element and still
    // needs the row.
    const Row row = rowOf(uploader);
    if (!row)
        return;
    row->update(status, progress);
    if (status == FileUploader::STATUS_COMPLETED || status == FileUploader::STATUS_ERROR
        || status == FileUploader::STATUS_UNWANTED)
        endRow(row);
}

void AboveComposer::endRow(const Row& row)
{
    // The sum of both counts stays the same, so the block keeps its place until onRowFaded().
    std::erase(m_rows, row);
    ++m_fadingRows;
    Tween::to(row,
        {.time = fadeFrames, .inFrames = true, .alpha = 0, .onEnd = bound(this, [this, row] { onRowFaded(row); })});
    // Of three rows 80 high, when the first ends, the others slide from 80 and 160 to 0 and 80.
    // That takes fewer frames than the fade, so the gap is closed before the freed room is taken
    // away.
    for (std::size_t i = 0; i < m_rows.size(); ++i)
        Tween::to(m_rows[i],
            {.time = moveFrames, .inFrames = true, .ease = Ease::QuintOut, .y = double(i) * Config::FINGER_SIZE()});
}

void AboveComposer::onRowFaded(const Row& row)
{
    row->dispose();
    --m_fadingRows;
    arrange();
}

// --- Life ---

void AboveComposer::dispose()
{
    ChatManager::S_USER_WRITING.remove(bind<&AboveComposer::onUserWriting>(this));
    UserWriting::S_USER_WRITING_DISPOSED.remove(bind<&AboveComposer::onWritingEnded>(this));
    FileUploader::S_FILE_UPLOAD_STATUS.remove(bind<&AboveComposer::onUploadStatus>(this));
    if (const auto writing = std::exchange(m_writing, nullptr))
        writing->dispose();
    for (const Row& row : std::exchange(m_rows, {}))
        row->dispose();
    removeFromParent();
}
