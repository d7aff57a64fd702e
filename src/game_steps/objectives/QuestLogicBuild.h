#pragma once

#include "core/data/DatabaseCategory.h"
#include "game_steps/objectives/ListeningObjective.h"

class EntityBuildData;
class EntityBuilder;
class EntityData;

// Own so many buildings of a kind, or of a category. It is ready while the player can pay for the next one of the kind.
class QuestLogicBuild : public ListeningObjective {
    OBJECT(QuestLogicBuild, ListeningObjective)
public:
    static constexpr std::string_view Name = "Quests/Build";
    static constexpr std::string_view Description = "Own a number of buildings";

    enum class Selection { ByKind, ByCategory };

    Selection SelectionType = Selection::ByKind;
    Ref<EntityData> Data;
    DatabaseCategory Category;
    int Count = 1;                   // a negative one is that many more than the player has when the quest begins
    bool AutomaticSpeedUp = false;   // what he places is finished at once
    bool IncludeIncomplete = false;  // a site that was paid for counts too

    bool ShouldAbandon() override;
    std::string Autoname() const override;
    std::optional<QuestActions::Objective> GetObjectivesInfo() override;
    // A site of it, else the shop.
    void Show() override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    virtual double GetProgress() const;
    void OnObjectiveStart() override;
    void OnOwnerEnd() override;

private:
    void StartListening() override;

    int AskedCount() const { return Count < 0 ? int(GetProgress()) - Count : Count; }
    std::string ObjectiveName() const;
    bool Matches(const EntityData& kind) const;
    void Check(const EntityBase& entity);
    void OnConfirm(EntityBuilder& site, bool confirmed);
    void OnBuilt(EntityBase& entity, bool) { Check(entity); }
    void OnItemChanged(int itemId, double, SceneObject*);
    void RefreshReady();

    Ref<EntityBuildData> pack;  // what the next one costs, once that was asked for
};
ENUM(QuestLogicBuild::Selection, ByKind, ByCategory)
