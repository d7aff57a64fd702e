#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"
#include "quests/orders/QuestInfo.h"
#include "state/entities/IEntityView.h"

class BoxViewController;
class ComponentMapObjectData;
class ComponentRepairableData;
class DeliveryTransportViewController;
class EntityMultiDelivery;
class Tasks;

// In the view of a delivery building: one box for each slot, and the transport that takes them away and brings the
// rewards. A tap on a box fills it; a tap while the transport is away tells how long it takes.
class MultiDeliveryViewController : public Component, public IEntityView {
    OBJECT(MultiDeliveryViewController, Component)
public:
    // None before it has a building.
    const std::vector<SharedOrder>* Requests() const;

    void Init(EntityBase* entity, EntityData& kind) override;

private:
    bool IsMine(const EntityBase& entity) const;
    bool IsBroken() const;
    BoxViewController* BoxOf(const SharedOrder& order) const;
    // Those of the slots; a slot too many is one error.
    size_t BoxesInUse();
    void HideBoxes();

    void InitBox(EntityMultiDelivery& entity);
    void ReplaceUnfillable();
    void CheckState();

    void OnGenerate(EntityMultiDelivery& entity) { InitBox(entity); }
    void OnTimerFinished(EntityMultiDelivery& entity);
    void OnRequestChanged(EntityMultiDelivery& entity, const SharedOrder& order);
    void OnOrderComplete(Tasks&, const SharedOrder& order);
    void OnRewardGet(EntityMultiDelivery& entity, const SharedOrder&);
    void OnAllRequestComplete(EntityMultiDelivery& entity);
    void OnInstantComplete(EntityMultiDelivery& entity);
    void OnRepaired(EntityBase& entity);
    void OnTransportReturn();

    void OnBoxTap(const SharedOrder& order, SceneObject& box);
    void OnTap(bool isOwner);
    void ShowProgress();
    void TellToFill(const StringLocale& usual) const;

    std::vector<Ref<BoxViewController>> boxes;
    Ref<DeliveryTransportViewController> vehicle;
    StringLocale progressTitleTag = "delivery_progress_title", transportComeInTag = "vehicle_coming";
    // Why nothing happens at a full box while others are open, and at the building itself; and at both, when the
    // rewards are there but a new level has added a box.
    StringLocale boxPackedTag = "delivery_box_packed", fillBoxesTag = "delivery_fill_boxes";
    StringLocale fillNewBoxTag = "delivery_fill_new_box";
    bool usePuffOnInstantComplete = false;
    std::string _effectName = "Puff";

    Ref<EntityMultiDelivery> owner;
    Ref<ComponentMapObjectData> map;
    Ref<ComponentRepairableData> repairable;
    bool isReplacing = false, toldOfTooManySlots = false;
};
