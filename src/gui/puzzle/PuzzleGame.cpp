/*
 * Runs one puzzle at a time in an overlay: it lays out the parts, brings back what was opened
 * before, opens cells by taps and saves after each. A new picture first clears the old one and
 * then becomes the content; a game also asks the store for its record. Taps are listened to once
 * that record is in and the view is active, whichever comes last. The board works in picture
 * pixels and is scaled and centred here, so taps are mapped into it and the flash is mapped back
 * out.
 */
#include "gui/puzzle/PuzzleGame.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/Preloader.h"
#include "gui/lightbox/LightboxHeader.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/payments/InvoiceManager.h"
#include "sys/pointerManager/PointerManager.h"
#include "sys/store/Store.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double groundAlpha = 0.9;
constexpr double statusBandAlpha = 0.7;
constexpr double buyGrowSeconds = 0.3;
constexpr double buyDelay = 0.5;
constexpr double flashSeconds = 0.7;
constexpr double flashGrowth = 20; // on every side
constexpr double hintSeconds = 0.53;
constexpr double hintDelay = 0.3;
constexpr double hintStretch = 3;

int headerHeight() { return Config::fingers(0.85); }
}

void PuzzleGame::construct()
{
    m_window = make<Sprite>();
    m_flash = make<Sprite>();
    // A unit square, which is stretched to the opened cell when it flashes.
    m_flash->graphics().fillRect(0, 0, 1, 1, AppTheme::WHITE);
    m_flash->setTakesPointer(false);
    m_flash->setVisible(false);
    m_statusBand = make<Sprite>();
    m_statusBand->setTakesPointer(false);
    m_buy = make<BitmapButton>();
    m_buy->setStandartButtonParams();
    m_buy->setBitmapData(makeIcon(IconId::BuyPuzzleIcon, Config::FINGER_SIZE(), Config::FINGER_SIZE()));
    m_buy->usePreventOnDown = false;
    m_buy->cancelOnVerticalMovement = true;
    m_buy->tapCallback = bind<&PuzzleGame::onBuyTap>(this);
    m_buy->hide();
    m_header = make<LightboxHeader>(1, headerHeight());
    m_header->S_ON_BACK.add(bind<&PuzzleGame::onBackTap>(this));
    m_header->setY(Config::APPLE_TOP_OFFSET());
    m_preloader = make<Preloader>();
    for (const auto& part : Nodes {m_window, m_flash, m_buy, m_statusBand, m_header, m_preloader})
        addChild(part);
    setVisible(false);
}

// --- Layout ---

void PuzzleGame::setSize(int width, int height)
{
    if (m_size == QSize(width, height))
        return;
    m_size = {width, height};
    placeParts();
}

void PuzzleGame::placeParts()
{
    const int width = m_size.width();
    const int margin = Config::DOUBLE_MARGIN();
    graphics().clear();
    graphics().fillRect(0, 0, width, m_size.height(), 0, groundAlpha);
    m_statusBand->graphics().clear();
    m_statusBand->graphics().fillRect(0, 0, width, Config::APPLE_TOP_OFFSET(), 0, statusBandAlpha);
    m_header->setSize(width, headerHeight());
    m_buy->setPosition(width - Config::FINGER_SIZE() - margin,
        m_size.height() - Config::APPLE_BOTTOM_OFFSET() - Config::FINGER_SIZE() - margin);
    m_preloader->setPosition(width / 2, m_size.height() / 2);
    // The hint's text was wrapped and placed for the old size, so it is made anew.
    if (m_hint)
        showHint();
    placeContent();
}

void PuzzleGame::placeContent()
{
    if (!m_content)
        return;
    const QSize picture = m_picture.bitmap()->rect().size();
    const double scale = UI::getMinScale(picture.width(), picture.height(), m_size.width(), m_size.height());
    m_content->setScale(scale);
    // What is left over goes half to each side: a picture 1000 wide at scale 0.3 in a view of 400
    // starts at x = 50.
    m_content->setPosition(
        int((m_size.width() - picture.width() * scale) / 2), int((m_size.height() - picture.height() * scale) / 2));
}

void PuzzleGame::setTitle(const QString& title)
{
    m_header->clear();
    m_header->setData(title, {});
}

// --- Life ---

void PuzzleGame::show()
{
    setVisible(true);
    offerPicture();
    showPreloader();
}

// Only what is there can be bought.
void PuzzleGame::offerPicture()
{
    if (m_board)
        m_buy->show(buyGrowSeconds, buyDelay);
    else
        m_buy->hide();
}

void PuzzleGame::hide()
{
    setVisible(false);
    m_buy->hide();
    hidePrelaoder();
    hideHint(true);
    deactivate();
}

void PuzzleGame::activate()
{
    m_isActive = true;
    m_buy->activate();
    m_header->activate();
    listenToTaps();
}

void PuzzleGame::deactivate()
{
    m_isActive = false;
    m_buy->deactivate();
    m_header->deactivate();
    PointerManager::removeTap(m_window.get(), bind<&PuzzleGame::onTap>(this));
}

void PuzzleGame::showPreloader() { m_preloader->show(); }

void PuzzleGame::hidePrelaoder() { m_preloader->hide(); }

// --- The game ---

void PuzzleGame::clearGame()
{
    m_window->removeChildren();
    m_content = nullptr;
    m_board = nullptr;
    // Only after the content that shows this bitmap has been taken out.
    m_picture.release();
    m_isRead = false;
    // A record still on its way for the old picture no longer matches this key in onStored.
    m_storeKey = QString();
    hideHint(true);
}

void PuzzleGame::setContent(const std::shared_ptr<Node>& content)
{
    m_content = content;
    m_window->addChild(content);
    // This reads m_picture for the size, and offerPicture reads m_board, so both must be set
    // before setContent is called.
    placeContent();
    offerPicture();
}

void PuzzleGame::setupPreview(ImageUse picture)
{
    clearGame();
    m_picture = std::move(picture);
    setContent(make<Picture>(m_picture.bitmap(), true));
    hidePrelaoder();
}

void PuzzleGame::setupGame(const QString& pictureId, ImageUse picture, const PuzzleBoard::Shape& shape)
{
    // There must be at least one pixel for each column and row, or the cells would have no size. A
    // refused picture leaves the present content as it is.
    if (!picture || picture.bitmap()->width() < shape.columns || picture.bitmap()->height() < shape.rows)
        return;
    clearGame();
    m_picture = std::move(picture);
    m_board = make<PuzzleBoard>(m_picture.bitmap(), shape);
    setContent(m_board);
    // Set before the load, because the answer is compared with it. The record of picture "abc" is
    // kept under "abc_pzl".
    m_storeKey = pictureId + "_pzl";
    Store::load(m_storeKey,
        [self = shared(this)](const QJsonValue& record, bool, const QString& key) { self->onStored(key, record); });
}

void PuzzleGame::onStored(const QString& key, const QJsonValue& record)
{
    // An answer for an earlier picture must not touch this board, nor may a second answer for this
    // one change a game already under way.
    if (key != m_storeKey || m_isRead)
        return;
    hidePrelaoder();
    // No record, or one that does not fit, gives a fresh order. It is stored together with the
    // first cell that is opened.
    if (!m_board->restore(record.toObject()))
        m_board->shuffle();
    if (m_board->isUntouched())
        showHint();
    m_isRead = true;
    listenToTaps();
}

void PuzzleGame::listenToTaps()
{
    // A tap before the record is read could open a cell and save over what was stored. Both
    // activate and onStored come here, so the later of the two begins the listening.
    if (m_isActive && m_isRead)
        PointerManager::addTap(m_window.get(), bind<&PuzzleGame::onTap>(this));
}

void PuzzleGame::onTap(PointerEvent& event)
{
    // Tested before the cell is looked up: with 3 cells to open, the tap after the third opening
    // calls dialogCallback wherever in the window it lands. While InvoiceManager is preprocessing,
    // it does nothing.
    if (!m_board->hasFreeCells()) {
        if (!InvoiceManager::isPreProcessing())
            dialogCallback();
        return;
    }
    const int cell = m_board->cellAt(m_board->fromStage(event.stage));
    if (!m_board->open(cell))
        return;
    hideHint(false);
    // Saved at each opening, so hide and clearGame have nothing to save.
    Store::save(m_storeKey, m_board->record());
    flash(m_board->boxOf(cell));
}

void PuzzleGame::flash(const QRect& cell)
{
    // The flash lies beside the board, not in it, so the cell is taken from picture pixels to the
    // view's. If it measures 100 by 80 there, the flash grows to 140 by 120 around the same
    // centre.
    const QRectF box = m_board->matrix().map(QRectF(cell));
    // A flash still growing from the tap before would go on changing the same sprite.
    Tween::stop(m_flash.get());
    m_flash->setPosition(box.x(), box.y());
    m_flash->setWidth(box.width());
    m_flash->setHeight(box.height());
    m_flash->setAlpha(1);
    m_flash->setVisible(true);
    Tween::to(m_flash,
        {
            .time = flashSeconds,
            .ease = Ease::QuintOut,
            .x = box.x() - flashGrowth,
            .y = box.y() - flashGrowth,
            .width = box.width() + 2 * flashGrowth,
            .height = box.height() + 2 * flashGrowth,
            .alpha = 0,
        });
}

// --- What tells him to tap ---

void PuzzleGame::showHint()
{
    // Removes a hint that is still there, even one sliding out, so that m_hint holds the only one.
    hideHint(true);
    m_hint = make<Picture>(UI::renderTextPlane(
                               {
                                   .text = Lang::clickToPlay,
                                   .width = double(m_size.width()),
                                   .fontSize = Config::FINGER_SIZE() * 0.4,
                                   .wordWrap = true,
                                   .textColor = AppTheme::WHITE,
                                   .isTransparent = true,
                               },
                               {.paddingH = 5, .paddingV = 10}),
        true);
    m_hint->setTakesPointer(false);
    addChild(m_hint);
    const double width = m_hint->width();
    const double x = int((m_size.width() - width) / 2);
    // It starts wide and further right: in a view of 400, a hint of 300 begins at x = 90 with a
    // width of 900, then shrinks to 300 at x = 50.
    m_hint->setPosition(x + 0.1 * m_size.width(), int((m_size.height() - m_hint->height()) / 2));
    m_hint->setWidth(hintStretch * width);
    m_hint->setAlpha(0);
    Tween::to(
        m_hint, {.time = hintSeconds, .delay = hintDelay, .ease = Ease::ExpoOut, .x = x, .width = width, .alpha = 1});
}

void PuzzleGame::hideHint(bool atOnce)
{
    if (!m_hint)
        return;
    Tween::stop(m_hint.get());
    if (atOnce) {
        onHintGone();
        return;
    }
    // Taken from the present width: 300 becomes 900, and at x = -900 the hint is wholly past the
    // left edge.
    const double width = hintStretch * m_hint->width();
    Tween::to(m_hint,
        {
            .time = hintSeconds,
            .ease = Ease::ExpoIn,
            .x = -width,
            .width = width,
            .alpha = 0,
            .onEnd = bind<&PuzzleGame::onHintGone>(this),
        });
}

// The field is emptied before the hint is destroyed, so a later hideHint finds nothing to stop.
void PuzzleGame::onHintGone() { UI::destroy(std::exchange(m_hint, nullptr)); }
