/*
 * Centres a white panel with title, head and list, and runs a strip that only suggests progress:
 * it follows the clock, not the data received. The strip goes to 0.8 in 3 seconds and on to 1 in 8
 * more. endLoading(), called from outside or at the end of the slow part, fills the rest in 0.3
 * seconds, and onStripFull() then flattens it. m_stripPart keeps the width reached, so that
 * drawView() can repeat it at another size.
 */
#include "screens/dialogs/questions/LoadingListDialog.h"

#include "Config.h"
#include "gui/button/IconButton.h"
#include "gui/list/List.h"
#include "platform/Tween.h"
#include "sys/dialogManager/DialogData.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double almost = 0.8; // of the strip, as long as an answer is likely to come soon
constexpr double quickTime = 3;
constexpr double slowTime = 8;
constexpr double endTime = 0.3;

double stripHeight() { return 0.06 * Config::FINGER_SIZE(); }
}

LoadingListDialog::LoadingListDialog(const char* listName)
    : ListPickerBase(listName, IconId::CloseButtonIcon, Config::FINGER_SIZE_DOT_35())
{
}

int LoadingListDialog::titleHeight() const { return Config::FINGER_SIZE(); }

void LoadingListDialog::createView()
{
    ListPickerBase::createView();
    m_strip = make<Sprite>();
    _view->addChild(m_strip);
}

void LoadingListDialog::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ListPickerBase::initScreen(data);
    startLoading();
}

void LoadingListDialog::drawView()
{
    if (_isDisposed)
        return;
    const auto data = dataAs<DialogData>();
    Graphics& head = topBox->graphics();
    head.clear();
    drawTitle(data ? data->title.toUpper() : QString(), AppTheme::GREY_DARK, false);
    // drawHead() adds to the same graphics as the title, so it must come after the clear() above.
    const int headHeight = titleHeight() + drawHead(titleHeight());
    const int listHeight = list->fitToRows(_width, _height - headHeight);
    // Centres the panel: with _height 1000, a head of 150 and a list of 600, it starts at 125.
    const int top = (_height - headHeight - listHeight) / 2;
    _view->graphics().clear();
    _view->graphics().fillRect(0, top, _width, headHeight + listHeight, AppTheme::WHITE);
    head.fillRect(0, titleHeight() - 1, _width, 1, AppTheme::GREY_SEMI_LIGHT);

    topBox->setY(top);
    m_strip->setY(top + titleHeight());
    drawStrip(m_stripPart);
    const double margin = (titleHeight() - closeBtn->height()) / 2;
    closeBtn->setPosition(int(_width - closeBtn->width() - margin), int(top + margin));
    list->view()->setPosition(0, top + headHeight);
}

// --- The strip ---

void LoadingListDialog::startLoading()
{
    m_isLoading = true;
    growStrip(0, almost, quickTime, bind<&LoadingListDialog::onAlmostLoaded>(this));
}

void LoadingListDialog::onAlmostLoaded() { growStrip(almost, 1, slowTime, bind<&LoadingListDialog::endLoading>(this)); }

void LoadingListDialog::endLoading()
{
    // Takes the flag and clears it in one step, so a second call does not fill the strip again
    // while it is being flattened.
    if (std::exchange(m_isLoading, false))
        growStrip(m_stripPart, 1, endTime, bind<&LoadingListDialog::onStripFull>(this));
}

void LoadingListDialog::onStripFull()
{
    Tween::number(m_strip.get(), 1, 0, {.time = endTime}, bound(this, [this](double height) {
        // The width stays full while the height shrinks. At height 0 the part becomes 0 too;
        // otherwise the next drawView(), which draws at full height, would bring the strip back.
        m_stripPart = height > 0 ? 1 : 0;
        drawStrip(m_stripPart, height);
    }));
}

void LoadingListDialog::growStrip(double from, double to, double seconds, const Callback<>& then)
{
    // Two running tweens would both write m_stripPart, so the old one ends first.
    Tween::stop(m_strip.get());
    Tween::number(m_strip.get(), from, to, {.time = seconds, .onEnd = then}, bound(this, [this](double part) {
        m_stripPart = part;
        drawStrip(part);
    }));
}

void LoadingListDialog::drawStrip(double part, double height)
{
    m_strip->graphics().clear();
    m_strip->graphics().fillRect(0, 0, part * _width, height * stripHeight(), AppTheme::RED_MEDIUM);
}

void LoadingListDialog::dispose()
{
    if (_isDisposed)
        return;
    // The tween's steps draw into the strip, so it ends before the base class is disposed.
    Tween::stop(m_strip.get());
    ListPickerBase::dispose();
}
