#pragma once

#include "core/ILeveled.h"
#include "core/language/StringLocale.h"
#include "engine/object/Listening.h"
#include "state/entities/EntityBase.h"
#include "state/entities/IUnlockable.h"

class ComponentMapObjectData;
class QuestActionsOrder;
class QuestData;

// A building that opens by itself once its player's level and quests allow it, and until then tells at a tap what is
// missing. UnlockableView gives it a look for each.
//
//     "behaviour": { "is": "EntityUnlockable", "RequiredLevel": 7, "QuestsComplete": ["first_harvest"] }
class EntityUnlockable : public EntityBase, public IUnlockable, public ILeveled {
    OBJECT(EntityUnlockable, EntityBase)
public:
    // Right after its OnRepaired. Neither comes for one that is open when it is made or loaded.
    static inline Event<EntityBase&> OnEntityRepaired;

    int RequiredLevel = 1;
    std::vector<Ref<QuestData>> QuestsComplete, QuestsStarted;
    // Their {0} is the title of the quest that is missing.
    StringLocale QuestsCompleteTag = "quest_required", QuestsStartedeTag = "quest_required";
    bool HideIfUnavailable = false;  // it has no view while it is locked

    // Once it was found open, it stays so.
    bool IsRepaired() const override;
    ItemList GetPrice() const override { return {}; }
    int GetUnlockLevel() const override { return RequiredLevel; }
    int Level() const override { return RequiredLevel; }

    void TryUnlock();
    // Whether the tap is used up.
    bool LockedMessage(bool isSelf);

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    void Init() override;
    void OnDestroy(bool /*isClearing*/) override { heard.Stop(); }
    SceneObject* ViewObjectInstantiate(EntityData& kind) override;
    // Right before OnRepaired.
    virtual void OnUnlocked() {}

    ComponentMapObjectData* map = nullptr;  // the entity's own, if it has one

private:
    bool IsLevelReached() const;
    // The place in its list; none when nothing is missing.
    const Ref<QuestData>* FirstIncomplete() const;
    const Ref<QuestData>* FirstUnstarted() const;

    void OnQuestBegin(QuestActionsOrder& instance, bool isNew);

    mutable bool isRepaired = false;
    Listening heard{this};
};
