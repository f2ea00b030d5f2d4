#pragma once

#include "gui/list/ContextAction.h"
#include "platform/Node.h"
#include "type/RendererClass.h"

#include <optional>
#include <vector>

class ListItem;

// Draws the rows of a list: one renderer is the stamp for all of them, so each drawing sets everything anew. What
// must last from measuring to drawing lies in the row.
class IListRenderer : public Object {
public:
    // Whole pixels. Called for every row of the list, so it does no more than it must. May depend on the rows beside
    // it, on no others.
    virtual int getHeight(ListItem& item, int width) = 0;
    // For rows that are costly to measure: a number that changes with whatever the height depends on besides the
    // width. A row whose number is the same as before keeps its height, also when new data bring its record again.
    // None, the default: every row is measured each time.
    virtual std::optional<std::size_t> heightKey(const ListItem&) const { return {}; }
    // The list takes a picture of it at once. Sets the row's tap zones too. `highlight`: while the row is pressed.
    virtual std::shared_ptr<Node> getView(ListItem& item, int height, int width, bool highlight = false) = 0;
    virtual bool isTransparent() const = 0;
    // What a row offers when it is swiped to the left; see ContextCollectionBuilder.
    virtual std::vector<ContextAction> getContextActions(const Object&) const { return {}; }
    virtual void dispose() {}
};

// list->setData(chats, rendererOf<ListConversation>);
template <class Renderer> std::shared_ptr<IListRenderer> rendererOf() { return make<Renderer>(); }
