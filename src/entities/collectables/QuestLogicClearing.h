/*
 * Shared course of the quests that count removals. The derived quest hooks its event in
 * StartCounting and hands removed entities to CountRemoval; if the objective accepts one, the
 * progress is told and the target checked. That check sits in OnObjectiveStart, so it also catches
 * a target that was reached before the objective's turn.
 */
#pragma once

#include "entities/collectables/ClearingObjective.h"

// An objective that counts removals from its quest's beginning, also before its own turn. Its kind says which event
// tells of them.
template <class TObj> class QuestLogicClearing : public QuestLogicOf<TObj> {
    static_assert(std::derived_from<TObj, ClearingObjective>);
    OBJECT(QuestLogicClearing, QuestLogicOf<TObj>)
public:
    using Base::Obj;

    ItemList RewardPerClick;

    int GetCost() const override { return Obj() ? Obj()->Cost() : 0; }
    ItemList GetBonusReward() override { return Obj() ? Obj()->Bonus(RewardPerClick) : ItemList(); }

protected:
    void CountRemoval(const EntityBase& removed) {
        if (!Obj() || !Obj()->Count(removed)) return;
        // Comes before the check, so the last removal is told as progress before Complete runs.
        this->OnProgressUpdate();
        OnObjectiveStart();
    }

    void OnQuestBegin() override {
        Base::OnQuestBegin();
        StartCounting();
    }
    void OnQuestEnd() override { StopCounting(); }
    void OnObjectiveStart() override {
        if (Obj() && Obj()->IsReached()) this->Complete();
    }
    void OnEnd() override {
        Base::OnEnd();
        // OnQuestEnd stops it too, so StopCounting has to bear a call when nothing is hooked any
        // more.
        StopCounting();
    }

private:
    virtual void StartCounting() = 0;
    virtual void StopCounting() = 0;
};

template <class TObj> const TypeInfo& QuestLogicClearing<TObj>::StaticType() {
    static const TypeInfo type = MakeType<QuestLogicClearing>();
    return type;
}

template <class TObj> void QuestLogicClearing<TObj>::DescribeFields(std::vector<FieldInfo>& fields) {
    FIELD_INFO(RewardPerClick)
}
