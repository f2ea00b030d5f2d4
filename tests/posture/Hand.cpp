/*
 * Lists what can be done on the screen as it stands, as pairs of a name and a function, and
 * performs one of them by chance. Each call of act() builds the lists anew from Controls and
 * TextFinder, draws a kind by weight, then one deed of that kind, each as likely as the next. All
 * draws come from one seeded generator, so the same seed on the same screens leads to the same
 * deeds.
 */
#include "Hand.h"

#include "Config.h"
#include "Controls.h"
#include "platform/TextField.h"
#include "platform/simulator/TextFinder.h"
#include "sys/softKeyboard/Keyboard.h"

namespace {
QPointF pointOf(const Control& control) { return control.box.intersected(control.window).center(); }
}

Hand::Hand(Phone& phone, quint32 seed)
    : m_phone(phone)
    , m_chance(seed)
{
}

QString Hand::act()
{
    const Deeds back {{"back", [this] { m_phone.pressKey("back"); }}};
    // All lists are built before the draw, so typing() and rows() take their numbers from the
    // generator even when another kind is chosen. Changing their order changes what a seed leads
    // to.
    const std::pair<int, Deeds> kinds[] = {{5, taps()}, {2, typing()}, {4, rows()}, {2, drags()}, {1, back}};
    int left = 0;
    for (const auto& [weight, deeds] : kinds)
        left += deeds.empty() ? 0 : weight;
    // Empty kinds have no weight. Without a field in view the sum is 12 instead of 14; a draw of 6
    // passes the taps, which leaves 1, and falls to the rows, which leaves -3. The back key is
    // there on every screen, so the sum is at least 1 and chance() never divides by zero.
    left = chance(left);
    for (const auto& [weight, deeds] : kinds) {
        if (deeds.empty())
            continue;
        left -= weight;
        if (left >= 0)
            continue;
        const Deed& deed = deeds[size_t(chance(int(deeds.size())))];
        deed.act();
        return deed.name;
    }
    return {};
}

Hand::Deeds Hand::taps()
{
    Deeds deeds;
    for (const Control& control : Controls(m_phone.stage()).all)
        if (control.isInView() && !control.isField())
            deeds.push_back(
                {"tap " + control.name(), [this, point = pointOf(control)] { m_phone.tap(point.x(), point.y()); }});
    return deeds;
}

Hand::Deeds Hand::typing()
{
    static const char* const texts[]
        = {"12", "Ann", "A longer text, which may need more than one line on a phone", "안녕하세요 王芳", "שלום לך 12"};
    // One text for all fields of this call. The deed keeps the bare pointer, which stays valid
    // because the texts are static.
    const char* const text = texts[chance(int(std::size(texts)))];
    Deeds deeds;
    for (const Control& control : Controls(m_phone.stage()).all)
        if (control.isInView() && control.isField())
            deeds.push_back({QStringLiteral("type \"%1\" into ").arg(text) + control.name(),
                [this, point = pointOf(control), text] {
                    m_phone.tap(point.x(), point.y());
                    m_phone.rest();
                    m_phone.type(text);
                    // Drawn when the deed is done, not when it is listed. Otherwise the keyboard
                    // stays for the next deed and takes its part of the stage.
                    if (chance(2))
                        Keyboard::close();
                }});
    return deeds;
}

// A text that is no button's may be that of a row.
Hand::Deeds Hand::rows()
{
    Deeds deeds;
    const std::vector<Control> controls = Controls(m_phone.stage()).all;
    // One way for all rows of this call: 0 holds, 1 swipes to the left, and 2 to 5 tap, so four
    // draws of six are taps.
    const int way = chance(6);
    for (const TextFinder::Found& text : TextFinder(m_phone.stage()).texts()) {
        const QPointF point = text.box.center();
        const bool isButton = std::ranges::any_of(
            controls, [&text](const Control& control) { return text.node->isInside(control.node.get()); });
        if (isButton || !text.takesPress())
            continue;
        const QString name = '"' + text.text.left(40) + '"';
        if (way == 0)
            deeds.push_back({"hold " + name, [this, point] {
                                 m_phone.press(point.x(), point.y());
                                 m_phone.seconds(1.3);
                                 m_phone.release(point.x(), point.y());
                             }});
        else if (way == 1)
            deeds.push_back({"swipe " + name, [this, point] {
                                 m_phone.drag(point, {point.x() - 2 * Config::FINGER_SIZE(), point.y()});
                             }});
        else
            deeds.push_back({"tap " + name, [this, point] { m_phone.tap(point.x(), point.y()); }});
    }
    return deeds;
}

Hand::Deeds Hand::drags()
{
    Deeds deeds;
    for (const auto& node : Controls(m_phone.stage()).windows) {
        // The keyboard's part is cut off, else a drag could begin on the keys. In a box from 100
        // to 600 the finger goes from 500 to 200 for up.
        const QRectF box = node->stageMatrix().map(*node->clip()).intersected(freePart(m_phone.stage()));
        const double x = box.center().x();
        const auto drag = [this, x](double from, double to) { m_phone.drag({x, from}, {x, to}, 500); };
        deeds.push_back({"drag up", [=] { drag(box.y() + 0.8 * box.height(), box.y() + 0.2 * box.height()); }});
        deeds.push_back({"drag down", [=] { drag(box.y() + 0.2 * box.height(), box.y() + 0.8 * box.height()); }});
    }
    return deeds;
}
