#pragma once

#include "core/data/SoundId.h"
#include "engine/object/Callback.h"
#include "engine/scene/Component.h"
#include "quests/orders/QuestInfo.h"
#include "state/entities/IEntityView.h"

namespace Engine {
class Animator;
}
class BubbleIcon;
class EntityGrot;
class Player;
class Tasks;

// What is seen of the creature: its wish, and the show in which it eats. Its animator has the states "wait" and "on",
// before and after its quest is complete, and "yes" and "no" for what it likes and doesn't.
class EntityGrotView : public Component, public IEntityView {
    OBJECT(EntityGrotView, Component)
public:
    void Init(EntityBase* entity, EntityData& kind) override;

    void OnDisable() override;

private:
    void OnPlayerLoaded(Player& player, bool isFirstLoad);
    void ShowStartLook();
    void OnQuestNew(const SharedOrder& order);
    void OnQuestComplete(const SharedOrder& order);
    void HideWish();

    void OnPlayResult(bool likes, const Item& food, const Callback<>& complete);
    Routine Eat(bool likes);
    void EndShow();

    SoundId angrySound, eatingSound;

    Ref<EntityGrot> owner;
    Ref<Animator> animator;
    Ref<BubbleIcon> bubble;

    RoutineHandle show;
    std::optional<Callback<>> completeShow;  // while one runs
    float zoomBefore = 0;
};
