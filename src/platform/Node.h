#pragma once

#include "platform/Colour.h"
#include "platform/Listeners.h"
#include "platform/Matrix.h"
#include "platform/PointerEvent.h"

#include <QString>
#include <optional>

class Canvas;
class DisplayList;
class Sprite;
class Stage;

// Anything in the display tree. Its place is that of its origin within its parent.
class Node : public Object {
public:
    ~Node() override;

    double x() const { return m_x; }
    double y() const { return m_y; }
    void setX(double x);
    void setY(double y);
    void setPosition(double x, double y);

    // The measured size within the parent, hidden children included; writing it scales. Shapes and widgets
    // that redraw instead override them.
    virtual double width() const;
    virtual double height() const;
    virtual void setWidth(double width);
    virtual void setHeight(double height);
    virtual double scaleX() const { return m_scaleX; }
    virtual double scaleY() const { return m_scaleY; }
    virtual void setScaleX(double scale);
    virtual void setScaleY(double scale);
    void setScale(double scale);

    double rotation() const { return m_rotation; } // degrees
    void setRotation(double degrees);
    double alpha() const { return m_alpha; }
    void setAlpha(double alpha);
    bool visible() const { return m_visible; }
    virtual void setVisible(bool visible);
    const ColourTransform& colour() const { return m_colour; }
    void setColour(const ColourTransform& colour);
    double saturation() const { return m_saturation; } // 1 = own colours, 0 = grey
    void setSaturation(double saturation);

    // Shows only what lies within the box (own coordinates), or within another object's box, which is itself
    // not drawn while it serves.
    void setClip(std::optional<QRectF> box);
    const std::optional<QRectF>& clip() const { return m_clip; }
    void setMask(const std::shared_ptr<Node>& mask);

    std::shared_ptr<Sprite> parent() const { return m_parent.lock(); }
    // Null while detached.
    virtual Stage* stage() const;
    void removeFromParent();
    bool isInside(const Node* ancestor) const;

    // The box of drawing and children in another object's coordinates (the parent's for null).
    QRectF measure(const Node* space = nullptr) const;
    // The same in own coordinates.
    virtual QRectF contentBox() const { return {}; }
    Matrix matrix() const; // own to parent
    Matrix stageMatrix() const; // own to stage (to the topmost ancestor while detached)
    QPointF toStage(QPointF own) const { return stageMatrix().map(own); }
    QPointF fromStage(QPointF stage) const { return stageMatrix().inverted().map(stage); }

    // Whether presses can hit the object itself. Children have a switch of their own in Sprite.
    bool takesPointer() const { return m_takesPointer; }
    void setTakesPointer(bool takes) { m_takesPointer = takes; }
    void addPointer(PointerKind kind, const PointerHandler& handler, bool capture = false);
    void removePointer(PointerKind kind, const PointerHandler& handler, bool capture = false);
    // The topmost object under the point (own coordinates), or null.
    virtual std::shared_ptr<Node> hit(QPointF own);

    Listeners<>& onAddedToStage() { return m_added; }
    Listeners<>& onRemovedFromStage() { return m_removed; }

    // For finding objects in logs and tests.
    QString name {};

    // --- for the platform layer ---
    virtual void paint(Canvas&) const {} // own drawing, in own coordinates
    void list(DisplayList& list) const; // what is painted, bottom to top
    void listInside(DisplayList& list) const; // the same without the object's own place, alpha and colour
    virtual quint64 contentVersion() const { return 0; }
    virtual void stageChanged(bool attached);
    bool deliver(PointerEvent& event, bool capture);

protected:
    Node();
    // The drawing or the place has changed: the next tick paints.
    void changed() const;
    virtual void listContent(DisplayList& list) const;
    // Whether a press counts as one on the object itself, not on its parent.
    virtual bool standsAlone() const { return true; }
    void setRealScale(double x, double y);

private:
    friend class Sprite;

    struct Handlers;

    bool takesPress(QPointF own) const;

    double m_x = 0;
    double m_y = 0;
    double m_scaleX = 1;
    double m_scaleY = 1;
    double m_rotation = 0;
    double m_alpha = 1;
    double m_saturation = 1;
    bool m_visible = true;
    bool m_takesPointer = true;
    ColourTransform m_colour {};
    std::optional<QRectF> m_clip {};
    std::weak_ptr<Node> m_mask {};
    bool m_isMask = false;
    std::weak_ptr<Sprite> m_parent {};
    std::unique_ptr<Handlers> m_handlers {};
    Listeners<> m_added {};
    Listeners<> m_removed {};
};
