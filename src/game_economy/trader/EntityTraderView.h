#pragma once

#include "engine/scene/Component.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Animator;
class SpriteRenderer;
}
class EntityTrader;

// A trader's building: it shows the goods that are being sold, stirs when a sale begins and ends, and has a bubble
// while coins wait, which a tap on the building collects.
class EntityTraderView : public Component, public IEntityView {
    OBJECT(EntityTraderView, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

    // False leaves the tap to the window.
    bool DoCollect(bool isCurrentPlayer);
    void PlayAnimLater(std::string name);

    void OnLoaded() override;
    void OnDestroy() override;

private:
    void OnSend();
    void OnAvailable();
    void CheckRewards();
    void RefreshSoldItems();
    Routine PlayNextFrame(std::string name);

    // Where data names none: all animators below, and the sprite renderers named "regular" and "special".
    std::vector<Ref<Engine::Animator>> Animators;
    std::vector<Ref<SpriteRenderer>> Images;
    std::vector<Ref<SpriteRenderer>> ImagesSpecial;  // only ever cleared
    bool CollectOnTap = true;

    Ref<EntityTrader> trd;
};
