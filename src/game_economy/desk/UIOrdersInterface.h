#pragma once

#include "engine/object/Listening.h"
#include "quests/orders/QuestInfo.h"
#include "ui/windows/EntityWindowBase.h"

namespace Engine {
class Button;
}
class EntityMultiDelivery;
class GUIList;
class UIOrderDetailPanel;
class UIOrderItem;
class UIQuestProgressBar;

// The orders of a post desk, dealt out as cards. Below them is the chosen one, or the time until there is a new one in
// its place. It opens only while nothing is on its way or waits to be collected.
class UIOrdersInterface : public EntityWindowBase {
    OBJECT(UIOrdersInterface, EntityWindowBase)
public:
    // All cards have been dealt.
    static inline Event<> OnAllItemsLoad;

    static UIOrdersInterface* Instance() { return instance; }
    // The building shown, or the one that it was last asked to show and didn't; none once it has closed.
    static EntityMultiDelivery* QuestManager() { return questManager; }
    // The chosen card, from 0; -1 for none.
    int Selected() const { return selected; }

    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;

    // Deals anew; that order stays chosen if it still has a place.
    void Refresh(const SharedOrder& quest);
    // A negative index chooses for the player.
    void SelectOrder(int index);
    void SelectOrder(const SharedOrder& quest) { SelectOrder(SlotOf(quest)); }
    // The first that can be filled among those that never had to be waited for.
    int CurrentOrder() const;

    void OnWake() override;

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;
    void OnAnimatorFinish() override;

private:
    int Slots() const;
    int SlotOf(const SharedOrder& quest) const;
    SharedOrder OrderAt(int slot) const;
    UIOrderItem* CardAt(int slot) const;

    void StartLoad(int currentIndex);
    Routine Load(int currentIndex);
    void FillSlots();
    void LoadAll();
    void OnItemsChanged();
    Routine RefreshReady();
    void SetScale();
    void SetRotation();
    void ShowDetail(const SharedOrder& quest);
    void ShowTimer(const SharedOrder& quest, int index);

    void OnBuildingChanged(EntityMultiDelivery& building);
    void OnRequestComplete(EntityMultiDelivery& building, const SharedOrder&);

    static inline Ref<UIOrdersInterface> instance;
    static inline Ref<EntityMultiDelivery> questManager;

    Ref<Button> closeButton;
    Ref<GUIList> orderList;
    Vector3 selectedScale{1};
    Ref<UIOrderDetailPanel> detailPanel;
    Ref<UIQuestProgressBar> timerPanel;

    int selected = -1;
    bool isFilling = false;
    RoutineHandle loading, refreshing;
    Listening heard{this};
};
