#pragma once

#include "core/data/DatabaseEntry.h"
#include "core/language/StringLocale.h"
#include "state/items/Item.h"

namespace Engine {
class SceneObject;
}
class EntityData;
class QuestActions;
class QuestActionsOrder;
class QuestDatabase;

// A quest: one file in data/tables/quests/, and its name in a line of templates/sections/QuestManager.json. Data names
// it by its file, and saves keep its id.
//
//     { "id": 5001, "icon": "bread", "Title": "quest_bread", "Description": "quest_bread_text",
//       "Level": 5, "RequiredQuests": ["first_harvest"], "Reward": { "coins": 40 },
//       "stages": [
//         { "name": "intro", "children": [ { "tutorialActionWait": { "Seconds": 2 } } ] },
//         { "name": "bake", "questActions": { "WindowStatus": "ForcedVisible" },  // only where a stage has settings
//           "children": [ an objective, another, the reward step ] } ] }
//
// Stages and steps are written as the objects of a template; "#bake/…" leads to them. A running quest is saved with the
// places of its stages and objectives: new stages come last, and new objectives cost the stage's progress.
class QuestData : public DatabaseEntryOf<QuestDatabase, QuestData> {
    OBJECT(QuestData, DatabaseEntry)
public:
    StringLocale Title, Description;
    Ref<EntityData> GiverPrefab;
    std::vector<Ref<QuestData>> RequiredQuests;  // complete, in whichever line
    // Experience with the count 0 is "up to the next level" when it is claimed, and nothing otherwise.
    ItemList Reward;
    ItemList Brings;  // handed over as it begins, and not again after a load
    int Level = 1;
    bool UsePending = false;    // it waits for acceptance, whatever its line does
    bool LevelBinding = false;  // it is passed over for good once the player is beyond Level

    // The template, which never wakes: what runs is a copy.
    SceneObject* Holder() const;
    QuestActionsOrder* Order() const;
    const std::vector<Ref<QuestActions>>& Stages() const;
    // None outside the list.
    QuestActions* GetStage(int index) const;

    void OnLoaded() override;

private:
    struct StageTree {
        // The holder's children, or the whole holder.
        void ReadData(const JsonValue& json, DataReader& reader);
        Ref<SceneObject> holder;
    };

    StageTree stages;
    Ref<QuestActionsOrder> order;
};
