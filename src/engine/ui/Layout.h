#pragma once

#include "engine/ui/Widget.h"

// Sizes and places what stands in layout groups or has a fitter: once a frame, and only where something was marked.
namespace Engine::Layout {

// What the object asks for, or how it arranges its children, may have changed.
void Mark(SceneObject& object);
// Its children changed; nothing unless it has a group.
void MarkGroup(SceneObject& object);
// All that is marked. The frame calls it; so may code that needs sizes at once.
void Update();

// What its widgets ask for, with its layout element's word over theirs.
LayoutSize ContentSize(const Frame& frame, Axis axis);
// The same, but a size that the frame has of its own comes before its widgets'.
LayoutSize Wish(const Frame& frame, Axis axis);

}
