/*
 * Lets the user take or choose a picture, see it and put a price on it. The two pick buttons ask
 * PhotoGaleryManager for a picture; its signal ends in onPicture(), which stores a copy in the
 * PuzzleDialogData and lays the dialog out anew. That data object is the shared state: the
 * preview, isComplete() and send() all read it. createView() has to run before initScreen(), which
 * already fills the preview.
 */
#include "screens/dialogs/ScreenAddPuzzleDialog.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/components/ScrollPanel.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "sys/chatManager/ChatManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/imageManager/ImageManager.h"
#include "sys/photoGaleryManager/PhotoGaleryManager.h"
#include "sys/theme/AppTheme.h"
#include "sys/toastMessage/ToastMessage.h"
#include "utils/Convert.h"
#include "vo/ChatVO.h"

namespace {
// Compared with the longer side in copyOf(): a picture of 1200 x 900 is copied pixel for pixel,
// one of 1201 x 900 goes to ImageManager::resize() with a box of 1800 x 1800.
constexpr int largestSideAsIs = 1200;
constexpr int sideOfLarger = 1800;
constexpr Rgb emptyColour = AppTheme::GREY_MEDIUM_LIGHT;
constexpr int decimals = 2;

int emptySide() { return 4 * Config::FINGER_SIZE(); }
int pickButtonSide() { return int(0.35 * emptySide()); }

std::shared_ptr<ImageBitmapData> copyOf(const std::shared_ptr<ImageBitmapData>& picture)
{
    const QString name = QStringLiteral("PuzzleImage");
    if (std::max(picture->width(), picture->height()) > largestSideAsIs) {
        const auto resized = ImageManager::resize(
            picture, {.width = sideOfLarger, .height = sideOfLarger, .clone = true, .customName = name});
        // The same object back means that no new image was made. The code then falls through to
        // the plain copy, so the composition gets an image of its own on both paths.
        if (resized != picture)
            return resized;
    }
    const auto copy = make<ImageBitmapData>(name, picture->width(), picture->height(), picture->isTransparent());
    copy->copyPixels(*picture, picture->rect(), {});
    return copy;
}

void takePhoto() { PhotoGaleryManager::takeCamera({.target = PhotoGaleryManager::PUZZLE}); }

void choosePhoto() { PhotoGaleryManager::takeImage({.target = PhotoGaleryManager::PUZZLE}); }

void openAgain(const std::shared_ptr<PriceDialogData>& composition)
{
    DialogManager::showAddPuzzle({}, std::dynamic_pointer_cast<PuzzleDialogData>(composition));
}
}

void ScreenAddPuzzleDialog::createView()
{
    PriceDialog::createView();
    m_noPicture = UI::drawBitmapSqare(emptyColour, emptySide(), emptySide());
    m_preview = make<Picture>(m_noPicture, true);
    m_camera = makePickButton(IconId::PhotoShotIcon, &takePhoto);
    m_gallery = makePickButton(IconId::GalleryIcon, &choosePhoto);
    hear<PhotoGaleryManager::S_GALLERY_IMAGE_LOADED_PUZZLE>(bind<&ScreenAddPuzzleDialog::onPicture>(this));
}

std::shared_ptr<IconButton> ScreenAddPuzzleDialog::makePickButton(IconId icon, const Callback<QString>& onTap) const
{
    const auto button = make<IconButton>(icon, pickButtonSide());
    button->setDownColor(AppTheme::WHITE);
    button->tapCallback = onTap;
    return button;
}

void ScreenAddPuzzleDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    // Set before the base class runs: isComplete() reads m_puzzle, and as a virtual method it is
    // open to calls from the base.
    m_puzzle = std::dynamic_pointer_cast<PuzzleDialogData>(data);
    PriceDialog::initScreen(data);
    // A chat that the caller has set stays. An empty one is filled with the current chat, if there
    // is one.
    if (const auto chat = ChatManager::getCurrentChat(); chat && m_puzzle->chatUID.isEmpty())
        m_puzzle->chatUID = chat->uid();
    showPicture();
}

// --- The picture ---

void ScreenAddPuzzleDialog::onPicture(
    bool, const std::shared_ptr<ImageBitmapData>& picture, const QString& titleOrProblem)
{
    if (!picture) {
        if (!titleOrProblem.isEmpty()) // the user has not cancelled
            ToastMessage::display(titleOrProblem);
        // The composition keeps the picture it had, if any.
        return;
    }
    m_puzzle->image = copyOf(picture);
    // The preview gets the new picture before the layout, because recreateDetails() scales by the
    // size of the preview's bitmap.
    showPicture();
    drawView();
}

void ScreenAddPuzzleDialog::showPicture() { m_preview->setBitmap(isComplete() ? m_puzzle->image : m_noPicture); }

// A disposed image counts as none, so the preview falls back to the empty square.
bool ScreenAddPuzzleDialog::isComplete() const { return m_puzzle->image && !m_puzzle->image->isDisposed(); }

// --- The price ---

// At most two decimals that say something, and no zeros in front: "0.50" and "5." are prices, "05" and "1.00" are not.
bool ScreenAddPuzzleDialog::isValid(const QString& amount) const
{
    // Negated rather than written as <= 0, so that a result that is not a number is refused along
    // with zero.
    if (!(Convert::parseNumber(amount) > 0))
        return false;
    const auto point = amount.indexOf('.');
    if (point < 0)
        return !amount.startsWith('0');
    const QString fraction = amount.mid(point + 1);
    // "1.005" has too many decimals and "1.00" has two that say nothing. "1.05" gives 5 and
    // passes, and so does "1.0", whose fraction is still one digit long.
    if (fraction.size() > decimals || (fraction.size() == decimals && fraction.toInt() == 0))
        return false;
    // With the point at index 1 a single zero may stand before it, as in "0.5". In "00.5" the
    // point is at 2, so the leading zero is refused; "10.5" has none.
    return point <= 1 || !amount.startsWith('0');
}

void ScreenAddPuzzleDialog::send()
{
    // The picture is the receiver's now.
    m_puzzle->onSend(*m_puzzle);
}

PriceDialog::Reopen ScreenAddPuzzleDialog::reopen() const { return &openAgain; }

// --- Layout and life ---

double ScreenAddPuzzleDialog::recreateDetails(double y)
{
    const double side = _width - 2 * Config::DOUBLE_MARGIN();
    const Pixels& picture = *m_preview->bitmap();
    m_preview->setScale(UI::getMinScale(picture.width(), picture.height(), side, side));
    // While there is no picture, the buttons that bring one stand in sight.
    const double least = m_gallery->height() + 2 * Config::DOUBLE_MARGIN();
    // Stretches only the height of the empty square; the width keeps its scale. With a side of 400
    // and a least height of 110, room for 60 gives 110, room for 250 gives 250 and room for 900
    // gives 400.
    if (!isComplete())
        m_preview->setScaleY(std::min(side, std::max(least, roomBelow(y))) / picture.height());
    m_preview->setPosition(int((areaWidth() - m_preview->width()) / 2), y);
    content->addObject(m_preview);

    // Centres the buttons on the preview. A preview lower than the buttons makes this negative (50
    // / 2 - 70 / 2 = -10), and the margin below then takes over.
    const double middle = m_preview->height() / 2 - m_gallery->height() / 2;
    const double buttonY = y + std::max(double(Config::DOUBLE_MARGIN()), middle);
    const double centre = areaWidth() / 2.0;
    m_gallery->setPosition(int(centre - m_gallery->width() - Config::MARGIN()), int(buttonY));
    m_camera->setPosition(int(centre + Config::MARGIN()), int(buttonY));
    content->addObject(m_gallery);
    content->addObject(m_camera);
    // The lower of the two edges counts, since the buttons can reach below a flat picture.
    return std::max(y + m_preview->height(), buttonY + m_gallery->height());
}

void ScreenAddPuzzleDialog::activateScreen()
{
    PriceDialog::activateScreen();
    if (!_isActivated)
        return;
    m_camera->activate();
    m_gallery->activate();
}

void ScreenAddPuzzleDialog::deactivateScreen()
{
    if (_isDisposed)
        return;
    PriceDialog::deactivateScreen();
    m_camera->deactivate();
    m_gallery->deactivate();
}

void ScreenAddPuzzleDialog::dispose()
{
    if (_isDisposed)
        return;
    PriceDialog::dispose();
    m_camera->dispose();
    m_gallery->dispose();
    m_preview->setBitmap(nullptr); // the picture belongs to the composition
    // Made in createView() for this dialog alone, so it goes with the dialog.
    m_noPicture->dispose();
}
