/*
 * Draws a menu as lines of equal height that fill the stage, and turns the line where a finger is
 * lifted into an answer. layOut() rebuilds the lines for the current page and notes in m_choices
 * what each one stands for; onRelease() finds the line from the height of the touch and looks it
 * up there. Opening, resizing and turning the page all go through layOut().
 */
#include "platform/simulator/PhoneMenu.h"

#include "platform/Background.h"
#include "platform/Picture.h"
#include "platform/Pixels.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/simulator/Finger.h"
#include "platform/simulator/PhoneLook.h"

#include <QImageReader>

namespace {
// Rows count from 0 and the way out is -1, so these two must stay below that.
constexpr int nothing = -2;
constexpr int nextPage = -3;
constexpr int linesBesideRows = 3; // title, "More" and the way out

double lineHeight() { return 44 * PhoneLook::point(); }
double margin() { return 10 * PhoneLook::point(); }

QImage readSmall(const QString& path, int side)
{
    QImageReader reader(path);
    // Set before read(), so that the picture is scaled while it is loaded. With a side of 68, a
    // picture of 4000 x 3000 comes out as 68 x 51.
    reader.setScaledSize(reader.size().scaled(side, side, Qt::KeepAspectRatio));
    return reader.read();
}

std::shared_ptr<Picture> makeThumb(const QString& path)
{
    const auto thumb = make<Picture>();
    const int side = int(lineHeight() - margin());
    // The line appears at once and its picture follows; the callback holds the thumb, so it may
    // arrive after the menu has gone.
    Background::run(
        path, [path, side] { return readSmall(path, side); },
        [thumb](QImage image) { thumb->setBitmap(make<Pixels>(std::move(image))); });
    return thumb;
}
}

std::shared_ptr<PhoneMenu> PhoneMenu::open(const Menu& menu)
{
    Finger::take(*Stage::current()); // the app hears nothing more of who touches it right now
    const auto view = make<PhoneMenu>(menu);
    Stage::current()->addChild(view);
    return view;
}

void PhoneMenu::construct()
{
    // The texts and thumbs would otherwise catch the touch; the menu needs it itself, as it goes
    // by the height alone.
    setChildrenTakePointer(false);
    // The app's own stage does not hear of it.
    addPointer(PointerKind::Down, bind<&PhoneMenu::onPress>(this));
    addPointer(PointerKind::Up, bind<&PhoneMenu::onRelease>(this));
    Stage::current()->onResize().add(bind<&PhoneMenu::layOut>(this));
    layOut();
}

void PhoneMenu::layOut()
{
    const QSize size = Stage::current()->size();
    // A height of 1334 with lines of 88 and no camera room holds 15 lines, which leaves 12 for
    // rows. At least one row is shown on however low a screen.
    const auto room
        = std::size_t(std::max(1, int((size.height() - PhoneLook::cameraRoom()) / lineHeight()) - linesBesideRows));
    removeChildren();
    m_choices.clear();
    PhoneLook::paintGround(*this, size.width(), size.height());
    addLine({m_menu.title}, nothing);
    for (std::size_t i = m_first; i < std::min(m_first + room, m_menu.rows.size()); ++i)
        addLine(m_menu.rows[i], int(i));
    if (m_menu.rows.size() > room)
        addLine({"More"}, nextPage);
    addLine({m_menu.wayOut}, none);
}

void PhoneMenu::addLine(const Row& row, int choice)
{
    // The number of choices so far is the number of this line, so its choice may be added only at
    // the end.
    const double top = PhoneLook::cameraRoom() + double(m_choices.size()) * lineHeight();
    const auto text = PhoneLook::makeText(row.text, choice == nothing ? 0 : PhoneLook::accent);
    text->setPosition(row.picture.isEmpty() ? margin() : lineHeight() + margin(), top + margin());
    addChild(text);
    if (!row.picture.isEmpty()) {
        const auto thumb = makeThumb(row.picture);
        thumb->setPosition(margin(), top + margin() / 2);
        addChild(thumb);
    }
    m_choices.push_back(choice);
}

void PhoneMenu::onPress(PointerEvent& event)
{
    event.stop();
    m_isPressed = true;
}

void PhoneMenu::onRelease(PointerEvent& event)
{
    event.stop();
    // The press that has opened it ends on it.
    if (!std::exchange(m_isPressed, false) || event.isTaken)
        return;
    const double line = std::floor((event.stage.y() - PhoneLook::cameraRoom()) / lineHeight());
    const int choice = line >= 0 && line < double(m_choices.size()) ? m_choices[std::size_t(line)] : nothing;
    if (choice == nextPage) {
        // "More" is there only along with the title and the way out, so the rest are the rows just
        // shown. With 30 rows and room for 12, the pages start at 0, 12 and 24, then at 0 again.
        m_first += m_choices.size() - linesBesideRows;
        if (m_first >= m_menu.rows.size())
            m_first = 0;
        layOut();
    } else if (choice != nothing) {
        // Gone before the answer runs, so that a menu opened by the answer does not share the
        // stage with this one.
        removeFromParent();
        m_menu.answer(choice);
    }
}
