/*
 * Keeps a path as an ordered list of node objects, filled from the children on load if empty, and
 * gives their positions by index.
 */
#include "presentation/behaviours/BezierPath.h"

#include "engine/object/Fields.h"
#include "engine/system/Strings.h"

FIELDS(BezierPath, Nodes)

Vector3 BezierPath::operator[](int index) const {
    // A node that is unset throws just as an index out of range does.
    if (index < 0 || index >= Count() || !Nodes[size_t(index)])
        throw std::out_of_range(Format("{0} has no node {1}", LogName(), index));
    return Nodes[size_t(index)]->Position();
}

void BezierPath::OnLoaded() {
    if (Nodes.empty()) Nodes.assign(GetObject().Children().begin(), GetObject().Children().end());
}
