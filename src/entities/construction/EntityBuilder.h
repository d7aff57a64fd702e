#pragma once

#include "entities/construction/SiteDragRules.h"
#include "entities/construction/SiteSounds.h"
#include "entities/construction/TentViewController.h"
#include "services/notifications/PushNotifications.h"
#include "state/entities/EntityBase.h"

class ComponentJobQueueData;
class ComponentMapObjectData;
class EntityBuildData;
class MapObject;

// A construction site. It stands for the kind that it builds, and is listed under that one.
//
// While it is dragged it looks like the building, and is not saved. When its place is confirmed the price is paid, and
// it becomes a tent with a timer. Once that has run out a tap opens the tent, and the building takes the site's place.
class EntityBuilder : public EntityBase,
                      public TentViewController::ITent,
                      public PushNotifications::ISender,
                      public SiteSounds {
    OBJECT(EntityBuilder, EntityBase)
public:
    // An event's OnGlobal twin is raised right after it.
    // It was made for dragging.
    Event<> OnPlaced;
    static inline Event<EntityBuilder&> OnGlobalPlaced;
    // With the kind and its place, before anything is paid. One "no" removes the site without a word.
    static inline Hook<bool(EntityData&, Vector3)> OnStartBuild;
    // Paid and placed, or dropped.
    static inline Event<EntityBuilder&, bool> OnGlobalConfirm;
    static inline Event<EntityBase&> OnGlobalUnpack;
    // True with the new building. False with the site, when a purchase that takes no time was dropped.
    Event<bool> OnBuilt;
    static inline Event<EntityBase&, bool> OnGlobalBuilt;

    // The kind of all sites, whose view is the tent.
    static EntityData* GetDatabaseEntry();

    // Under the pointer, which carries it until it lifts. Without money, one that was packed away is put up again.
    // None when the site is gone already, as it may be when no finger is down.
    static EntityBuilder* CreateDraggable(EntityData& kind, bool takeMoney);
    // Free and complete. A building's record that is put into its JSONData is what the new one is restored from.
    static EntityBuilder* CreateStatic(EntityData& kind, Vector3 position, bool doSnap);

    // The kind that it builds; none when the table has no such id.
    EntityData* Entity() const;
    void SetEntity(const EntityData& kind);
    int GetEntityID() const { return entityID; }
    // The terms of this purchase; none for a kind that isn't sold.
    EntityBuildData* Pack() const;
    void SetPack(EntityBuildData* value);
    MapObject* GetMapObject() const;

    // It has its place.
    bool IsSet() const { return isSet; }
    void SetIsSet(bool value);
    // It waits for the tap.
    bool IsComplete() const { return isComplete; }
    void SetIsComplete(bool value);
    // The building has been made. For a moment both stand in the player's lists.
    bool IsBuilt() const { return isBuilt; }

    // Forced: the price has been paid.
    void BuildTimerStart(int time, bool forced, bool takeMoney);
    void BuildTimerComplete();
    // Whether the tap is used up.
    bool OnSelect(bool isSelf);
    void Build() override { BuiltEntity(true); }

    std::vector<PushNotifications::Message> PushMessage() override;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;
    void AfterDeserialize(const JsonObject&) override { SetJSONData(nullptr); }

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    EntityState OnStateChanged(EntityState asked) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    static EntityBuilder* CreateSite(EntityData& kind, Vector3 position);
    void ApplyEntity(EntityData& kind);
    EntityData* EntityOrLeave();
    int PackTime() const;

    void StartDrag(bool takeMoney);
    bool TakeMoney();
    void PayDecline();
    void TellConfirm(bool confirmed);
    void TellBuilt(EntityBase& entity, bool built);

    bool HasFinalizePrice() const;
    void ShowBubbles();
    void PayFinalizePrice();
    void DoOnSelect();
    void StopAwaitingFinalClick();
    void SendCompleteEvent();
    void OpenTent();

    void BuiltEntity(bool keepView);
    EntityBase* CreateBuilding(EntityData& kind);
    void LookUpMissingPack(const EntityData& kind);
    void TakeOverPackedBuilding();

    int entityID = -1;
    Ref<EntityBuildData> pack;
    // The entity's own components, which stay readable as long as it does.
    ComponentJobQueueData* jobs = nullptr;
    ComponentMapObjectData* map = nullptr;
    Ref<TentViewController> tentView;
    JsonObject packedBuilding = nullptr;
    Owned<SiteDragRules> dragRules;  // until its place is decided
    bool isSet = false, isComplete = false;
    bool isUnpacking = false;  // all is paid, and only the tent has yet to open
    bool isBuilt = false;
};
