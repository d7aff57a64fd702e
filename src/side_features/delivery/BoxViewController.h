#pragma once

#include "engine/scene/Component.h"
#include "quests/orders/QuestInfo.h"
#include "world/map/IClickable.h"

namespace Engine {
class Animator;
class SpriteRenderer;
class Text;
}
class AnimatorEventReciever;
class Player;

// One box on the map: what is wanted in it, how much of that the player has, and what he gets for it.
// Its animator has a truth value for each of the three names; the events "Show" and "Hide" set the third.
class BoxViewController : public Component, public IClickable {
    OBJECT(BoxViewController, Component)
public:
    enum class State : uint8_t { Empty, HasCargo, HasReward };

    // Of an order's items the last is shown, and of its rewards the first that isn't hidden.
    void Init(const std::vector<QuestTask>& items, const std::vector<QuestReward>& rewards, Callback<> onTap);
    void Init(const Item& item, const Item& reward, Callback<> onTap);

    // Without a running animator it stays as it looks.
    void Set(State value);
    void Set(State value, bool visible);
    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    void SetVisible(bool visible);

    // Only at home.
    void OnTap() override;
    AnimatorEventReciever* EventReciever() const { return eventReciever; }

    void OnWake() override;

private:
    void RefreshItem();
    void OnItemsUpdate(Player& player, int id, double);
    void OnAnimationEvent(const std::string& name);

    Ref<Animator> anim;
    std::string tagIsLoaded = "IsLoaded", hasReward = "HasReward", isVisible = "IsVisible";
    Ref<AnimatorEventReciever> eventReciever;
    Ref<SpriteRenderer> icon, rewardIcon;
    Ref<Text> count, rewardCount;
    std::string pattern = "{1}";  // {0} is what the player has, {1} what is wanted
    bool useFontColorSettings = true;

    Callback<> onTap;
    Item requestedItem;
};
ENUM(BoxViewController::State, Empty, HasCargo, HasReward)
