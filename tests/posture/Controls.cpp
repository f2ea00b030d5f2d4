/*
 * Walks the stage's tree in drawing order and collects what a finger can use: pressable nodes and
 * selectable text fields, each with its box and the window that the clips around it leave. It also
 * collects the clipping nodes whose content reaches down to their lower edge. When the walk meets
 * a node that fills the screen and takes the pointer, it forgets what it has found so far. Boxes
 * are in stage coordinates and hold for the moment of construction, so a changed screen needs new
 * Controls.
 */
#include "Controls.h"

#include "Look.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/button/HidableButton.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "sys/softKeyboard/Keyboard.h"

namespace {
// Without the margins in which a press counts, too.
QRectF boxOf(const Node& node)
{
    const auto* button = dynamic_cast<const BitmapButton*>(&node);
    return node.stageMatrix().map(button ? QRectF(0, 0, button->width(), button->height()) : node.contentBox());
}

// What lies under something that fills the screen, such as a dialog's dark ground, is not offered.
bool coversAll(Node& node, const Stage& stage)
{
    auto* ground = dynamic_cast<Sprite*>(&node);
    if (!node.takesPointer() || !(ground ? ground->hasGraphics() : dynamic_cast<Picture*>(&node) != nullptr))
        return false;
    const auto takes = [&](QPointF point) {
        const QPointF own = node.fromStage(point);
        return ground ? ground->graphics().contains(own) : node.contentBox().contains(own);
    };
    // The points lie one pixel inside the edge, so that a ground which falls short by a fraction
    // still counts. On a stage of 480 x 800 they are 1, 1 and 240, 400 and 479, 799.
    const QRectF inside = QRectF({}, stage.size()).adjusted(1, 1, -1, -1);
    return takes(inside.topLeft()) && takes(inside.center()) && takes(inside.bottomRight());
}
}

QRectF freePart(const Stage& stage) { return {0, 0, stage.width(), stage.height() - Keyboard::height()}; }

bool Control::isInView() const
{
    // Two pixels are allowed for rounding. A button 40 high must show 38, but a field 600 high in
    // a window of 400 is in view from 198 on.
    const QRectF seen = box.intersected(window);
    return seen.width() >= std::min(box.width(), window.width()) - 2
        && seen.height() >= std::min(box.height(), 0.5 * window.height()) - 2;
}

bool Control::isField() const { return std::dynamic_pointer_cast<TextField>(node) != nullptr; }

QString Control::name() const
{
    Pixels picture(std::max(1, int(box.width())), std::max(1, int(box.height())));
    picture.draw(*node);
    QStringList words;
    for (const SeenText& text : picture.texts())
        words += text.text;
    return (isField() ? "the field " : "the button ")
        + (words.isEmpty() ? QStringLiteral("without words") : '"' + words.join(' ') + '"') + " at " + placeOf(box);
}

Controls::Controls(Stage& stage)
{
    for (const auto& child : stage.children())
        add(child, freePart(stage), stage);
}

void Controls::add(const std::shared_ptr<Node>& node, QRectF window, Stage& stage)
{
    // A hidable button is parked half beyond the edge.
    if (!node->visible() || node->alpha() <= 0 || std::dynamic_pointer_cast<HidableButton>(node))
        return;
    // The window is passed by value, so this clip narrows it for the node and its children, not
    // for its siblings.
    if (node->clip())
        window &= node->stageMatrix().map(*node->clip());
    // Before the node itself is added, since it and its children lie on top and are still offered.
    if (coversAll(*node, stage)) {
        all.clear();
        windows.clear();
    }
    const auto field = std::dynamic_pointer_cast<TextField>(node);
    const auto button = std::dynamic_pointer_cast<Pressable>(node);
    const auto face = std::dynamic_pointer_cast<BitmapButton>(node);
    const bool isShown = !face || face->getIsShown();
    const bool isUsed = isShown && node->takesPointer() && (button || (field && field->editing().selectable));
    const QRectF box = isUsed ? boxOf(*node) : QRectF();
    if (!box.isEmpty())
        all.push_back({node, box, window});
    if (node->clip()) {
        const QRectF content = node->stageMatrix().map(node->contentBox());
        if (window.height() > Config::FINGER_SIZE() && content.bottom() >= window.bottom())
            windows.push_back(node);
    }
    if (const auto sprite = std::dynamic_pointer_cast<Sprite>(node))
        for (const auto& child : sprite->children())
            add(child, window, stage);
}
