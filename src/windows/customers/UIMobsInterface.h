#pragma once

#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "quests/orders/QuestInfo.h"
#include "ui/windows/EntityWindowBase.h"

namespace Engine {
class Button;
class Text;
}
class EntityNPC;
class GUIList;

// What a character asks for, and what he gives for it. He stands still and in close view while it is open. A tile that
// is dragged out of it, whichever it is, hands over the whole order.
class UIMobsInterface : public EntityWindowBase {
    OBJECT(UIMobsInterface, EntityWindowBase)
public:
    // Only for a character with an order that asks for something; another one greets.
    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;
    void Init(EntityNPC* customer);

    // What the player lacks is offered for gems.
    void TrySell();
    void CancelQuest();
    // The one who was shown before stays where he is until the window closes.
    void NextMob();

    void RecipeDragStart(int /*itemId*/) {}
    void RecipeeDragEnd(int itemId, bool cancelled);
    // For an authored drop area.
    void OnRecieptEnter() { TrySell(); }

    void OnFrame() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    bool CanDeliver() const;
    EntityNPC* FindNext() const;
    void LookAt(EntityNPC& customer);
    void Complete(EntityNPC* customer, const SharedOrder& order, const ItemList& paid);
    void ShowPrompt();
    void ShowTasks(bool active);
    void ShowRewards();

    Ref<GUIList> taskItems;    // of DragItemPrefabs
    Ref<GUIList> rewardItems;  // of ItemPrefabs
    Ref<Button> waitButton, noButton, nextMobButton;
    Ref<SceneObject> needs;
    Ref<Text> MobNameText;
    Ref<Text> prompt;
    StringLocale readyPrompt, buyPrompt, lackingPrompt;

    Ref<EntityNPC> _entityCustomer;
    SharedOrder shownOrder;
    bool shownReady = false;
    bool didSell = false;
    float sourceZoom = -1;  // none unless above 0
    std::vector<Ref<EntityNPC>> activeMobs, stoppedMobs;
    Listening heard{this};
};
