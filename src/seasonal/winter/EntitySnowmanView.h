#pragma once

#include "core/text/StringHashed.h"
#include "engine/object/Listening.h"
#include "engine/scene/Component.h"
#include "state/entities/EntityState.h"
#include "state/entities/IEntityView.h"
#include "state/items/Item.h"

namespace Engine {
class Animator;
class Sprite;
class SpriteRenderer;
}
class EntitySnowman;

// Dresses a snowman: while he is built, in what has been brought in for him, and then in everything.
class EntitySnowmanView : public Component, public IEntityView {
    OBJECT(EntitySnowmanView, Component)
public:
    struct SpriteLink {
        RECORD(SpriteLink)
        Ref<SpriteRenderer> Renderer;
        Ref<Engine::Sprite> Sprite;  // while he is built; afterwards the renderer shows its own again
    };
    struct ItemModifier {
        RECORD(ItemModifier)
        int32_t ItemID = ::Item::NoKind;
        std::vector<SpriteLink> Links;
    };

    void Init(EntityBase* entity, EntityData& kind) override;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override { heard.Stop(); }

private:
    void OnStateChanged(EntityBase& entity, EntityState state);
    void OnItemAcquired(const ItemList& items);
    void Dress();
    void WearEverything();
    bool Wears(const ItemModifier& mod) const;

    Ref<Animator> Anim;
    StringHashed Idle = "stay", Build = "birth_1";
    std::vector<ItemModifier> mods;

    Ref<EntitySnowman> Owner;
    std::vector<Ref<Sprite>> authoredSprites;  // of all links, in their order
    bool renderersDisabled = false;
    Listening heard{this};
};
