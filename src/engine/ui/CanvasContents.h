#pragma once

#include "engine/ui/Envelope.h"

namespace Engine {

// The running widgets of one canvas in the order of drawing, so that no frame has to walk the tree.
class CanvasContents {
public:
    struct Entry {
        Ref<Widget> widget;
        bool isGraphic;
        size_t scope;
    };

    void Gather(const SceneObject& root);
    const std::vector<Entry>& Entries() const { return entries; }
    // Differs whenever something may look different.
    uint64_t Stamp() const;

    void UpdateAppearances();
    const Appearance& AppearanceOf(const Entry& entry) const { return scopes[entry.scope].appearance; }

private:
    // The first has no envelope.
    struct Scope {
        Ref<Envelope> envelope;
        size_t outer = 0;
        Appearance appearance;
    };

    size_t OpenScopesAbove(const SceneObject* object);
    size_t OpenScopes(const SceneObject& object, size_t outer, bool withMasks);
    void Add(const SceneObject& object, size_t outer);

    std::vector<Entry> entries;
    std::vector<Scope> scopes;
};

}
