#pragma once

#include "quests/orders/QuestInfo.h"
#include "ui/lists/GUIItem.h"

namespace Engine {
class Animator;
class Button;
}
class GUIList;

// One order as a card: what it pays, or the time until it can be had. Its animator deals it, and has the truth value
// "IsActive" for the chosen one.
class UIOrderItem : public GUIItem {
    OBJECT(UIOrderItem, GUIItem)
public:
    Animator* Anims() const { return anim; }
    Vector3 DefaultScale() const { return defaultScale; }
    // No two lie on the table alike.
    Quaternion DefaultRotation() const { return defaultRotation; }

    void Set(const SharedOrder& quest, int slot);
    // What the player has changes while it lies there.
    void RefreshReady();
    // Its animation stands at the beginning until it is dealt.
    void Hold();
    void Deal();
    void OnSelected();
    void OnDeselected();

    void OnWake() override;

private:
    void ListRewards();
    Routine UpdateTimer(SharedOrder quest);
    void OnTap();

    Ref<Button> button;
    Ref<SceneObject> activeFold, inactiveFold;  // what can be had, and what is still to come
    Ref<SceneObject> checkMark;                 // the player has all that it asks for
    Ref<GUIList> rewardList;
    Ref<Animator> anim;
    Ref<Text> timeText;

    SharedOrder order;
    bool isDue = false;
    Vector3 defaultScale{1};
    Quaternion defaultRotation{1, 0, 0, 0};
    RoutineHandle timer;
};
