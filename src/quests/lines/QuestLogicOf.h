#pragma once

#include "engine/object/Fields.h"
#include "quests/lines/QuestLogic.h"

// One tier of an objective: what it asks from a level on, and how far the player is. A kind's tier is a record that can
// be copied:  struct HarvestTier : Objective { RECORD(HarvestTier, Objective) int Count = 1, Progress = 0; … };
struct Objective {
    RECORD(Objective)

    int Level = 1;

    virtual ~Objective() = default;
    // It was chosen.
    virtual void OnGenerate() {}
    virtual JsonObject Serialize() const;
    // May be given none.
    virtual void Deserialize(const JsonObject& json);
};

// What QuestLogicOf does whatever the class of its tiers.
class QuestLogicTiered : public QuestLogic {
    OBJECT(QuestLogicTiered, QuestLogic)
public:
    bool singleObjective = false;  // nothing reads it

    // Chooses for the stage's fixed level, or the player's: the last tier in the list that the level reaches.
    void GenerateQuest();
    void GenerateQuest(int level);

    void InitObjectives(bool forced) override;
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

protected:
    // After the tier's own, and also when none fits.
    virtual void OnGenerate() {}
    // Without a tier it waits for the next level.
    void OnBegin() override;

private:
    template <class> friend class QuestLogicOf;

    // None outside the list.
    virtual Objective* TierAt(size_t index) = 0;
    virtual Objective* Chosen() = 0;
    virtual void Choose(std::optional<size_t> index) = 0;
    virtual void ChooseBlank() = 0;
    void OnLevelUp();
};

// class QuestLogicHarvest : public QuestLogicOf<HarvestTier> {
//     OBJECT(QuestLogicHarvest, QuestLogicOf<HarvestTier>)
// In data: "Objectives": [ { "Count": 3 }, { "Level": 5, "Count": 8 } ].
template <class TObj> class QuestLogicOf : public QuestLogicTiered {
    static_assert(std::derived_from<TObj, Objective>);
    OBJECT(QuestLogicOf, QuestLogicTiered)
public:
    std::vector<TObj> Objectives;

    // None while no tier fits the level; its line is asked for then too.
    const TObj* Obj() const {
        return own ? &*own : place && *place < Objectives.size() ? &Objectives[*place] : nullptr;
    }
    TObj* Obj() { return const_cast<TObj*>(std::as_const(*this).Obj()); }
    void SetObj(std::optional<TObj> value) {
        own = std::move(value);
        place.reset();
    }
    // An empty list gets one.
    TObj& FirstObjectvie() { return Objectives.empty() ? Objectives.emplace_back() : Objectives.front(); }
    void SetFirstObjectvie(TObj value) { FirstObjectvie() = std::move(value); }

    void CopyObjectiveTo(QuestLogic& other) override {
        auto* receiver = dynamic_cast<QuestLogicOf*>(&other);
        if (!receiver || receiver == this) return;
        if (!Obj()) return receiver->SetObj(std::nullopt);
        // The plain copy brings what OnGenerate worked out, but shares item stacks; the second gives it its own.
        receiver->SetObj(*Obj());
        Cloner cloner;
        Codec<TObj>::Copy(*Obj(), *receiver->own, cloner);
        cloner.Finish();
    }

private:
    Objective* TierAt(size_t index) final { return index < Objectives.size() ? &Objectives[index] : nullptr; }
    Objective* Chosen() final { return Obj(); }
    void Choose(std::optional<size_t> index) final {
        own.reset();
        place = index;
    }
    void ChooseBlank() final { SetObj(TObj()); }

    // The chosen tier stands in the list, or was handed over.
    std::optional<size_t> place;
    std::optional<TObj> own;
};

template <class TObj> const TypeInfo& QuestLogicOf<TObj>::StaticType() {
    static const TypeInfo type = MakeType<QuestLogicOf>();
    return type;
}

template <class TObj> void QuestLogicOf<TObj>::DescribeFields(std::vector<FieldInfo>& fields) { FIELD_INFO(Objectives) }
