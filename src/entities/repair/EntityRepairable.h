#pragma once

#include "core/ILeveled.h"
#include "engine/object/Listening.h"
#include "entities/construction/SiteSounds.h"
#include "entities/construction/TentViewController.h"
#include "quests/lines/UnlockConditionQuests.h"
#include "state/entities/EntityBase.h"
#include "state/entities/IUnlockable.h"

class Area;
class ComponentAnimatorData;
class ComponentJobQueueData;
class ComponentMapObjectData;
class ItemCraftData;

// A ruin. Its repair is a recipe of its queue: the components are paid, the job runs under a construction tent, and a
// tap unpacks the building. A ModeSwitcher on the root of its view has the modes 0, broken, and 1, whole.
//
//     "behaviour": "EntityRepairable",
//     "components": { "MAP": { … }, "JOB": { "RecipeList": [
//         { "Item": { "experience": 60 }, "Components": { "coins": 600, "brick": 3 }, "Time": 300, "Level": 8 } ] } }
//
// The heading of its dialog is the text of its name with "_info".
class EntityRepairable : public EntityBase,
                         public TentViewController::ITent,
                         public IUnlockable,
                         public ILeveled,
                         public SiteSounds {
    OBJECT(EntityRepairable, EntityBase)
public:
    // Right after its OnRepaired. Both come again at every load of a repaired one, also of a friend's.
    static inline Event<EntityBase&> OnEntityRepaired;
    // The building has come out of the tent.
    Event<> OnBoxOpen;

    Owned<UnlockConditionQuests> RepairedRequired = Make<UnlockConditionQuests>();
    std::string uncompletedQuestTag;  // for both of its messages; empty for the usual one
    bool UseTent = true;              // without one, the repair ends by itself

    bool IsRepaired() const override { return isRepaired; }
    // True raises the events, also when it was true before.
    void SetIsRepaired(bool value);
    // From the start of the job until the building appears.
    bool IsRepairing() const { return isRepairing; }
    void SetIsRepairing(bool value) { isRepairing = value; }
    // The recipe that makes experience, else the first.
    ItemCraftData* RepairInfo() const;
    void SetRepairInfo(ItemCraftData* value);

    ItemList GetPrice() const override;
    // Of the recipe and the area.
    int GetUnlockLevel() const override;
    // Of the condition and its quests.
    int Level() const override;

    // Whether it has started; forced, it costs nothing. A shortage is offered for gems, and then starts it later.
    virtual bool TryRepair(bool forced);
    void Build() override { Appear(/*keepTent*/ true); }
    void Refresh();

    bool RepairTap(bool isSelf);
    void OnRepairFinished();

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool isClearing) override;
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    void OnViewEnable() override;
    void OnViewDisable() override { FinishOpeningSoon(); }
    // Right before OnRepaired.
    virtual void OnUnlocked() {}

    // The entity's own components, any of which may be missing.
    ComponentJobQueueData* jobs = nullptr;
    ComponentMapObjectData* map = nullptr;
    ComponentAnimatorData* anim = nullptr;
    Ref<Area> area;  // known once it has had a view

private:
    void Listen(bool isBroken);
    bool MayBeRepairedNow();
    void ShowRepairDialog();
    bool HasJobEnded() const;
    void ClaimProducts();
    void Unpack();
    void FinishOpeningSoon();
    void Appear(bool keepTent);
    void TellRepaired();

    Ref<ItemCraftData> repairInfo;
    bool isRepaired = false, isRepairing = false;
    bool isOpening = false;  // the product is claimed, and only the tent has yet to open
    Listening heard{this};   // while it is broken
};
