#pragma once

#include "engine/object/Listening.h"
#include "entities/repair/BuildPrice.h"
#include "entities/repair/ComponentRepairable.h"
#include "state/entities/ComponentData.h"

class QuestActionsOrder;

// One entity's repair: broken, repairing, timed out, repaired.
//
//     "Repairable": { "isRepairable": true, "repairingDataPacks": [
//         { "maxCount": 1, "repairedRequired": { "RequiredLevel": 4 }, "StartPrice": { "coins": 40 }, "time": 30 },
//         { "maxCount": -1, "repairedRequired": { "RequiredLevel": 4 }, "StartPrice": { "coins": 80 }, "time": 30 } ] }
class ComponentRepairableData : public ComponentData<ComponentRepairable> {
    OBJECT(ComponentRepairableData, ComponentData)
public:
    using Components = std::vector<Ref<ComponentRepairableData>>;

    // The register of those that are repaired or begun, on the farm that was loaded last.
    static int GetRepairedCount(int kindId);
    // None for a kind that has no entry.
    static const Components* GetRepairedComponents(int kindId);
    static void MarkAsRepaired(ComponentRepairableData& data);
    static void ClearRegister() { repairedComponentsDictionary.clear(); }
    int RepairedOfItsKind() const;

    // Without it the component does nothing, and the building can be used.
    bool IsRepairable() const { return isRepairable; }
    bool NeedsRepair() const { return isRepairable && !isRepaired; }
    // An automatic unlock is not seen before its time. It takes no cells then: put it where nothing can be built.
    bool HiddenBeforeUnlocked() const { return hiddenBeforeUnlocked; }
    const StringLocale& NeedLevelTag() const { return needLevelTag; }
    const StringLocale& UncompletedQuestTag() const { return uncompletedQuestTag; }
    const StringLocale& StartedQuestTag() const { return startedQuestTag; }

    // Both setters enter it in the register, and raise nothing.
    bool IsRepaired() const { return isRepaired; }
    void SetIsRepaired(bool value);
    // On the game clock; 0 until a repair has begun.
    int64_t RepairingFinishTime() const { return repairingFinishTime; }
    void SetRepairingFinishTime(int64_t value);
    // Also when its time is over.
    bool IsRepairing() const { return !isRepaired && repairingFinishTime > 0; }
    bool IsRepairTimeout() const;

    // The pack in force: by the register's count, and the first from the start of its repair on. None without packs.
    BuildPrice* RepairingData();
    UnlockConditionQuests* RepairedRequired();
    // It needs no tap.
    bool IsUnlockable();

    void ChangeVisibility(bool visible);

    void OnLoaded() override;
    void OnViewEnable(EntityView& view) override;
    void OnViewDisable() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

private:
    void CheckState() { ComponentRepairable::CheckState(*Entity()); }
    void BoundRepair();
    void OnClockSetBack();
    void OnQuestBegin(QuestActionsOrder& instance, bool isNew);

    static inline std::map<int, Components> repairedComponentsDictionary;

    bool isRepairable = false, hiddenBeforeUnlocked = false;
    StringLocale needLevelTag = "level_needed";
    StringLocale startedQuestTag = "quest_required", uncompletedQuestTag = "quest_required";
    std::vector<Owned<BuildPrice>> repairingDataPacks;

    bool isRepaired = false, isHidden = false;
    int64_t repairingFinishTime = 0;
    Ref<BuildPrice> repairingData;  // as last chosen by the count
    Listening heard{this};
};
