/*
 * Goes over the page that a phone shows and writes down, as sentences, what its user could not
 * read, press, reach or see while typing. visit() acts like a user: it types into the fields and
 * scrolls the lists to their end. glance() leaves the page as it is and judges what is in view.
 * Both build on read() for texts and look() for controls; a control that look() misses is just
 * noted, since scrolling may still bring it into view, and becomes a complaint at the end.
 */
#include "Complaints.h"

#include "Config.h"
#include "Controls.h"
#include "Look.h"
#include "Posture.h"
#include "gui/button/HidableButton.h"
#include "gui/button/Pressable.h"
#include "platform/Picture.h"
#include "platform/TextField.h"
#include "platform/simulator/TextFinder.h"
#include "sys/softKeyboard/Keyboard.h"

#include <QImage>

namespace {
constexpr int mostPages = 14; // of a long list

// A long text comes in pieces, one below the other.
bool goesOnBelow(const TextFinder::Found& text)
{
    const auto parent = text.node->parent();
    if (!parent)
        return false;
    // The next piece has to start exactly where this one ends and hold the same text, which is
    // then drawn in two halves and cut in neither.
    return std::ranges::any_of(parent->children(), [&text](const std::shared_ptr<Node>& next) {
        const auto picture = std::dynamic_pointer_cast<Picture>(next);
        return picture && picture->bitmap() && next->y() == text.node->y() + text.node->height()
            && std::ranges::any_of(picture->bitmap()->texts(),
                [&text](const SeenText& piece) { return piece.text.simplified() == text.text; });
    });
}

// A hidable one floats over a list, which scrolls.
bool isButton(std::shared_ptr<Node> node)
{
    bool isPressable = false;
    // The walk goes on to the root even after a Pressable was found, because a HidableButton
    // further up still decides against it.
    for (; node; node = node->parent()) {
        if (std::dynamic_pointer_cast<HidableButton>(node))
            return false;
        isPressable |= std::dynamic_pointer_cast<Pressable>(node) != nullptr;
    }
    return isPressable;
}

// Good for one run: what was missed, reached and typed into adds up and is never reset.
class Visitor {
public:
    explicit Visitor(Phone& phone)
        : m_phone(phone)
    {
    }

    // The order matters. Texts are read before anything moves; typing comes next, as it may scroll
    // the page; then the windows are noted afresh and scrolled one by one.
    QStringList visit()
    {
        read();
        findHalfHidden();
        typeIntoAll();
        m_windows.clear();
        look();
        // A copy, because scroll() calls controls(), which replaces m_windows during the loop.
        for (const auto& window : std::vector(m_windows))
            scroll(window);
        for (const Control& control : m_missed)
            if (control.node->stage() && !m_reached.contains(control.node.get()))
                m_complaints += control.name() + " can't be reached";
        m_complaints.removeDuplicates();
        return m_complaints;
    }

    QStringList glance()
    {
        read();
        look();
        for (const Control& control : m_missed) {
            bool canScroll = false;
            // A clip around the control means that it may be scrolled into view, so it is excused
            // here; nothing is scrolled to find out.
            for (auto node = control.node->parent(); node; node = node->parent())
                canScroll |= node->clip().has_value();
            if (!canScroll)
                m_complaints += control.name() + " is out of reach";
        }
        if (const auto field = std::dynamic_pointer_cast<TextField>(stage().focus()))
            for (const Control& control : controls())
                if (control.node == field)
                    findCaret(control);
        m_complaints.removeDuplicates();
        return m_complaints;
    }

private:
    Stage& stage() { return m_phone.stage(); }

    void findHalfHidden()
    {
        for (const auto& [text, node] : TextFinder::halfHidden(stage()))
            if (isButton(node) && text.takesPress())
                m_complaints += '"' + text.text + "\" at " + placeOf(text.whole) + " lies half under "
                    + Control {.node = node, .box = node->stageMatrix().map(node->contentBox())}.name();
    }

    void read()
    {
        for (const auto& [lower, upper] : TextFinder::overwritten(stage()))
            m_complaints += '"' + upper.text + "\" at " + placeOf(upper.box) + " is written over \"" + lower.text + '"';
        const std::vector<TextFinder::Found> texts = TextFinder(stage()).texts();
        // The dots may stand beside the text, up to its own height to the right: for a text 100
        // wide and 20 high, dots that begin at 115 still count.
        const auto endsInDots = [&texts](const TextFinder::Found& text) {
            return std::any_of(texts.begin(), texts.end(), [&text](const TextFinder::Found& dots) {
                return dots.text == QLatin1String("...")
                    && dots.box.intersects(text.box.adjusted(0, 0, text.box.height(), 0));
            });
        };
        for (const TextFinder::Found& text : texts)
            if (text.isCut && text.takesPress() && !endsInDots(text) && !goesOnBelow(text))
                m_complaints
                    += '"' + text.text + "\" at " + placeOf(text.box) + " is cut: it needs " + placeOf(text.whole);
    }

    // And notes the windows.
    std::vector<Control> controls()
    {
        Controls found(stage());
        m_windows = std::move(found.windows);
        return std::move(found.all);
    }

    // Controls out of view are noted again on each call, which does no harm as the complaints lose
    // their duplicates. For the others the middle of the visible part must hit the control or
    // something inside it, or else another node lies on top.
    void look()
    {
        for (const Control& control : controls()) {
            if (!control.isInView()) {
                m_missed.push_back(control);
                continue;
            }
            m_reached.insert(control.node.get());
            const QPointF point = control.box.intersected(control.window).center();
            const auto hit = stage().hit(point);
            if (!hit || !hit->isInside(control.node.get()))
                m_complaints += "a tap on " + control.name() + " does not reach it";
        }
    }

    void findCaret(const Control& field)
    {
        const QRectF caret = std::dynamic_pointer_cast<TextField>(field.node)->answer(Qt::ImCursorRectangle).toRectF();
        // Two pixels of tolerance on each side.
        if (!field.window.adjusted(-2, -2, 2, 2).contains(caret))
            m_complaints += "one types unseen into " + field.name() + ": the caret is at " + placeOf(caret);
    }

    // The form moves with each field that is typed into.
    std::optional<Control> nextField()
    {
        // insert() stands last, so a field is marked only once it is in view. It is handed out a
        // single time, which is what ends the loop in typeIntoAll().
        for (const Control& control : controls())
            if (control.isField() && control.isInView() && m_typedInto.insert(control.node.get()).second)
                return control;
        return {};
    }

    void typeIntoAll()
    {
        while (const auto next = nextField()) {
            const Control& control = *next;
            const auto field = std::dynamic_pointer_cast<TextField>(control.node);
            const QPointF point = control.box.center();
            m_phone.tap(point.x(), point.y());
            m_phone.rest();
            if (!field->hasFocus())
                continue; // it has another way of being filled in
            // The keyboard may have moved the page, so the box and window from before the tap are
            // out of date and are fetched again.
            for (const Control& now : controls())
                if (now.node == field)
                    findCaret(now);
        }
        if (!stage().focus())
            return;
        // Without keyboard and focus the lists have their full height again for what follows.
        Keyboard::close();
        stage().setFocus(nullptr);
        m_phone.rest();
    }

    // Where nothing keeps the finger for itself, if there is such a place.
    QPointF startIn(const QRectF& box)
    {
        // Low places come first, since most pulls go up: in a box of 400 by 500 the first try is
        // (200, 400).
        for (const double y : {0.8, 0.7, 0.9, 0.6})
            for (const double x : {0.5, 0.02, 0.98, 0.25, 0.75}) {
                const QPointF point(box.x() + x * box.width(), box.y() + y * box.height());
                bool isFree = true;
                for (auto hit = stage().hit(point); hit; hit = hit->parent()) {
                    const auto button = std::dynamic_pointer_cast<Pressable>(hit);
                    // Parents count too, as a button that keeps the finger does so for all that
                    // lies in it.
                    isFree &= !(button && button->usePreventOnDown) && !std::dynamic_pointer_cast<TextField>(hit);
                }
                if (isFree)
                    return point;
            }
        return box.center();
    }

    // Up, or down again, without any speed at the end. The way that a tap may go, too, comes on top.
    void pull(QPointF from, double height)
    {
        // A positive height moves the finger up, a negative one down. Upwards it stops at the top
        // of the screen: from y = 150, a way of 220 becomes 150.
        const double way
            = height < 0 ? height - Config::FINGER_SIZE() : std::min(height + Config::FINGER_SIZE(), from.y());
        constexpr int steps = 6;
        m_phone.press(from.x(), from.y());
        for (int i = 1; i <= steps; ++i) {
            m_phone.frames();
            m_phone.move(from.x(), from.y() - way * i / steps);
        }
        m_phone.seconds(0.3);
        m_phone.release(from.x(), from.y() - way);
        m_phone.rest();
    }

    // Typing has moved it, or whoever was here before.
    void scrollToTop(const std::shared_ptr<Node>& node)
    {
        QImage before;
        // An unchanged picture means that the top is reached. The first round runs in any case, as
        // before is still empty.
        for (int page = 0; page < mostPages && node->stage() && stage().image() != before; ++page) {
            before = stage().image().copy();
            const QRectF box = node->stageMatrix().map(*node->clip()).intersected(freePart(stage()));
            pull(startIn(box), -box.height());
        }
        look();
    }

    void scroll(const std::shared_ptr<Node>& node)
    {
        // A missed control above the upper edge of its window shows that the list does not stand
        // at its top.
        const bool wasScrolled = std::ranges::any_of(m_missed, [&node](const Control& control) {
            return control.box.y() < control.window.y() && control.node->isInside(node.get());
        });
        if (wasScrolled || !m_typedInto.empty())
            scrollToTop(node);
        // Each pull is 0.4 of the window, so neighbouring views overlap and a control at the edge
        // of one is whole in another. 14 pulls cover 5.6 windows.
        for (int page = 0; page < mostPages && node->stage(); ++page) {
            const QRectF box = node->stageMatrix().map(*node->clip()).intersected(freePart(stage()));
            const QImage before = stage().image().copy();
            pull(startIn(box), 0.4 * box.height());
            // Nothing moved, so this is the end of the list, and what is cut now stays cut.
            if (stage().image() == before)
                return readLastLine(box);
            typeIntoAll();
            // Remembered so that the last page can drop just what its own look() adds; earlier
            // misses stay.
            const auto missed = m_missed.size();
            look();
            if (page + 1 == mostPages)
                m_missed.resize(missed); // it goes on below
        }
    }

    void readLastLine(const QRectF& window)
    {
        // Text that touches the lower edge may lose a fifth of its height: of 20 pixels, 4 are
        // excused.
        for (const TextFinder::Found& text : TextFinder(stage()).texts())
            if (window.contains(text.box) && text.box.bottom() >= window.bottom() - 1
                && text.whole.bottom() > window.bottom() + 0.2 * text.whole.height())
                m_complaints += '"' + text.text + "\" is cut, and nobody can scroll further";
    }

    Phone& m_phone;
    QStringList m_complaints {};
    std::vector<std::shared_ptr<Node>> m_windows {};
    std::vector<Control> m_missed {};
    std::set<const Node*> m_reached {};
    // Also tells scroll() that the list may have been moved by typing.
    std::set<const Node*> m_typedInto {};
};
}

QStringList complaints(Phone& phone) { return Visitor(phone).visit(); }

QStringList complaintsAtFirstSight(Phone& phone) { return Visitor(phone).glance(); }
