/*
 * Flattens a tree into a list of widgets, parents before children, and a list of scopes, one for
 * each envelope that acts on them. A scope names the one around it by index, and a widget names
 * its innermost. Scope 0 has no envelope and stands for the untouched look. Outer scopes are added
 * first, so one pass forwards can work out the appearances.
 */
#include "engine/ui/CanvasContents.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Mask.h"

namespace Engine {

void CanvasContents::Gather(const SceneObject& root) {
    entries.clear();
    scopes.assign(1, {});
    Add(root, OpenScopesAbove(root.Parent()));
}

// What is lifted out of its parent's order is lifted out of its masks too.
size_t CanvasContents::OpenScopesAbove(const SceneObject* object) {
    // Calls itself for the parent first, so the outermost envelopes get the lowest indices.
    return object ? OpenScopes(*object, OpenScopesAbove(object->Parent()), false) : 0;
}

size_t CanvasContents::OpenScopes(const SceneObject& object, size_t outer, bool withMasks) {
    for (Component* component : object.Components()) {
        auto* envelope = component->IsActiveAndEnabled() ? dynamic_cast<Envelope*>(component) : nullptr;
        if (!envelope || (!withMasks && dynamic_cast<Mask*>(envelope))) continue;
        scopes.push_back({envelope, outer});
        // Several envelopes on one object nest in the order of its components.
        outer = scopes.size() - 1;
    }
    return outer;
}

void CanvasContents::Add(const SceneObject& object, size_t outer) {
    // Opened before the object's own widgets are added, so its envelopes act on these as well as
    // on the children.
    size_t scope = OpenScopes(object, outer, true);
    for (Component* component : object.Components())
        if (auto* widget = dynamic_cast<Widget*>(component); widget && widget->IsActiveAndEnabled())
            entries.push_back({widget, dynamic_cast<Graphic*>(widget) != nullptr, scope});
    for (SceneObject* child : object.Children()) {
        if (!child->IsActiveInScene()) continue;
        auto* nested = child->GetComponent<Canvas>();
        // A nested canvas that is disabled hides its whole tree; one with its own sorting gathers
        // that tree itself.
        if (!nested || (nested->IsEnabled() && !nested->OverridesSorting())) Add(*child, scope);
    }
}

// A sum is enough to notice a change as long as versions only grow.
uint64_t CanvasContents::Stamp() const {
    uint64_t stamp = 0;
    for (const Entry& entry : entries)
        if (Widget* widget = entry.isGraphic ? entry.widget.Get() : nullptr) stamp += widget->LookVersion();
    for (const Scope& scope : scopes)
        if (Envelope* envelope = scope.envelope) stamp += envelope->LookVersion();
    return stamp;
}

void CanvasContents::UpdateAppearances() {
    for (Scope& scope : scopes) {
        // The outer appearance is already up to date here, because its index is lower.
        scope.appearance = scopes[scope.outer].appearance;
        if (scope.envelope) scope.envelope->Apply(scope.appearance);
    }
}

}
