/*
 * Adds a spinner and a request for more rows to the end of a list. While the list moves, onMoving
 * shows the spinner once the end is passed; on release, onUp judges the pull, remembers the place
 * and invokes S_ASK_REFRESH. The asking ends when setRows brings rows or reset is called.
 */
#include "gui/list/ExpandedList.h"

#include "Config.h"
#include "gui/components/Preloader.h"

namespace {
int preloaderSize() { return Config::fingers(0.4); }
int preloaderSpace() { return preloaderSize() + 2 * Config::MARGIN(); }
}

void ExpandedList::construct()
{
    List::construct();
    S_MOVING.add(bind<&ExpandedList::onMoving>(this));
    S_UP.add(bind<&ExpandedList::onUp>(this));
}

void ExpandedList::dispose()
{
    List::dispose();
    S_ASK_REFRESH.dispose();
}

void ExpandedList::reset()
{
    page = 0;
    m_askedAt = 0;
    m_isAsking = false;
    showPreloader(false);
}

void ExpandedList::setRows(
    Rows rows, RendererClass renderer, const QStringList& imageFields, const QStringList& fadingFields)
{
    m_isAsking = false;
    showPreloader(false);
    List::setRows(std::move(rows), renderer, imageFields, fadingFields);
}

double ExpandedList::bottomLimit() const
{
    // While more rows are on their way the spinner stays in sight.
    return m_isAsking ? std::min(0, height() - innerHeight() - preloaderSpace()) : List::bottomLimit();
}

void ExpandedList::onMoving(double offset)
{
    showPreloader(m_isAsking || (page < totalPages && offset < List::bottomLimit()));
}

void ExpandedList::onUp()
{
    const double pulled = List::bottomLimit() - getBoxY();
    // With a finger size of 50 and a spinner of 20, the pull must exceed 30 pixels.
    if (m_isAsking || page >= totalPages || pulled <= Config::FINGER_SIZE() - preloaderSize())
        return;
    // Kept for appendData, which returns here after List::setRows has moved the list to its top.
    m_askedAt = List::bottomLimit();
    m_isAsking = true;
    S_ASK_REFRESH.invoke();
}

void ExpandedList::showPreloader(bool shown)
{
    if (!shown) {
        if (m_preloader)
            std::exchange(m_preloader, nullptr)->dispose();
        return;
    }
    if (!m_preloader) {
        m_preloader = make<Preloader>(preloaderSize());
        box()->addChild(m_preloader);
        m_preloader->show();
    }
    m_preloader->setPosition(width() / 2, innerHeight() + preloaderSpace() / 2);
}
