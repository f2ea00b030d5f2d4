#pragma once

#include "platform/Graphics.h"
#include "platform/Node.h"

#include <vector>

// Has children and a vector drawing of its own below them. make<Sprite>() gives a plain container.
class Sprite : public Node {
public:
    Sprite() = default;
    ~Sprite() override;

    Graphics& graphics();
    bool hasGraphics() const { return m_graphics != nullptr; }

    // Takes the child from its old parent and puts it on top, or at the index.
    void addChild(const std::shared_ptr<Node>& child);
    void addChildAt(const std::shared_ptr<Node>& child, int index);
    void removeChild(const std::shared_ptr<Node>& child);
    void removeChildren();
    bool contains(const Node* node) const { return node && node->isInside(this); } // itself included
    int childCount() const { return int(m_children.size()); }
    std::shared_ptr<Node> childAt(int index) const;
    int indexOf(const Node* child) const;
    const std::vector<std::shared_ptr<Node>>& children() const { return m_children; }

    // Off: a press on a child counts as one on this object.
    void setChildrenTakePointer(bool take) { m_childrenTakePointer = take; }

    QRectF contentBox() const override;
    std::shared_ptr<Node> hit(QPointF own) override;
    void paint(Canvas& canvas) const override;
    quint64 contentVersion() const override;
    void stageChanged(bool attached) override;

protected:
    void listContent(DisplayList& list) const override;

private:
    std::unique_ptr<Graphics> m_graphics {};
    std::vector<std::shared_ptr<Node>> m_children {};
    bool m_childrenTakePointer = true;
};
