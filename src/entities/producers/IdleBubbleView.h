#pragma once

#include "camera/bubbles/BubbleType.h"
#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Sprite;
}
class Bubble;

// The part of a view that shows, with a bubble, that its entity has nothing to do.
class IdleBubbleView : public Component, public IEntityView {
    OBJECT(IdleBubbleView, Component)
public:
    // Also runs whenever the bubble's group comes to the front again.
    virtual void CheckState() = 0;

    void OnStart() override { CheckState(); }

protected:
    // The animators' parameter that holds while the entity works.
    static constexpr std::string_view On = "on";

    // Nothing is added to an entity without an anchor. A type of icon bubbles needs the picture.
    void AddFreeBubble(const EntityBase& entity, Sprite* icon = nullptr);
    void ShowFreeBubble(bool show);

private:
    BubbleType FreeBubbleType = BubbleType::Zzz;
    Ref<Bubble> freeBubble;
};
