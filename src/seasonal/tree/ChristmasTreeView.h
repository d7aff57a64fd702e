#pragma once

#include "core/text/StringHashed.h"
#include "engine/scene/Component.h"
#include "seasonal/tree/EntityChristmasTree.h"
#include "state/entities/IEntityView.h"
#include "state/items/PlayerItems.h"

namespace Engine {
class Animator;
class ParticleSystem;
}
class ChristmasTreePresent;
class WindowBase;

// What is seen of a tree: its level's look, the presents under it, and the shows when presents are opened or a level is
// bought. It only listens. On a friend's farm it stays as it is authored.
class ChristmasTreeView : public Component, public IEntityView {
    OBJECT(ChristmasTreeView, Component)
public:
    struct LevelImage {
        RECORD(LevelImage)
        int TreeLevel = 1;  // the lowest that looks so
        // States of the tree's animator: alone, with presents under it, and while they open.
        StringHashed StayAnim, CompleteAnim, HappyAnim;
    };

    void Init(EntityBase* entity, EntityData& kind) override;

    void OnWake() override;
    void OnDisable() override;

private:
    // The gains of one present object, until its lid is off.
    struct Taking {
        PlayerItems::EffectStack gains;
        RoutineHandle routine;
    };

    const LevelImage* LookOf(int level) const;
    void ShowLook();
    void Play(const StringHashed LevelImage::*state);

    void RefreshBubble();
    void OnDecorationUsed(const EntityChristmasTree::PresentJob&) { RefreshBubble(); }
    void OnItemsUpdated(Player&, int id, double);

    void UpdateReward();
    Routine ShowPresents(bool visible);
    void SetPresentsShown(bool shown);

    void HoldBack(const ItemList&, int);
    void OnCollect(const ItemList& items, int index);
    void OnBoxCollected();
    void OnWindowClosed(WindowBase& window);
    Routine CollectAnimation(PlayerItems::EffectStack effects);
    void Share(PlayerItems::EffectStack& effects);
    Routine Take(size_t index);
    void PlayGains(size_t index);

    void OnLevel(int level);
    Routine LevelUpAnimation();
    // Nothing that is held back gets lost, and nothing stays halfway.
    void CutShort();

    Ref<Animator> TreeAnim;          // on the body that the shows scale
    std::vector<LevelImage> Images;  // by rising level
    std::vector<Ref<ChristmasTreePresent>> Presents;
    std::vector<Ref<ParticleSystem>> LevelUpEffects;

    Ref<EntityChristmasTree> Tree;
    int treeLevelVisual = 1;
    RoutineHandle treeRoutine, presentRoutine;
    // Of the presents whose boxes are still to be opened.
    std::optional<PlayerItems::EffectStack> currentStack;
    std::vector<Taking> takings;  // by present object
    Vector3 bodyScale{1};
};
