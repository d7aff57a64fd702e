#pragma once

#include "core/data/DatabaseCategory.h"
#include "quests/steps/PerRun.h"
#include "quests/steps/TutorialStage.h"

class EntityData;

// Makes some of the local player's entities the targets. Data may name them in place of Type and data:
//     { "kinds": ["field"], "Order": "LeftToRight" }        { "categories": ["factories", "yards"] }
class TutorialActionSetTarget : public TutorialAction {
    OBJECT(TutorialActionSetTarget, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/EntitySelect";

    enum class SortType : uint8_t { ByEntity, ByID, ByCategory };
    // The directions are the screen's. Random leaves the last one last.
    enum class OrderType : uint8_t {
        NoChanged,
        LeftToRight,
        RightToLeft,
        Random,
        Reversed,
        CameraDistance,
        BottomToTop,
        TopToBottom
    };

    SortType Type = SortType::ByEntity;
    std::vector<int> data{0};  // ids of kinds, of entities or of categories
    OrderType Order = OrderType::NoChanged;
    bool AutoUpdate = false;  // chooses anew whenever an entity comes or goes; one such step counts for a run

    // Fills the list anew. What several ids select is listed as often.
    static void GetTargets(TargetList& list, SortType type, OrderType order, std::span<const int> ids);
    // Without a camera no order is applied.
    static void SortTargets(TargetList& list, OrderType order);

    // Whoever waits for a target's end, and calls this, hears of it before the target leaves the lists.
    static void UpdateAfterOthers();

    std::string Autoname() const override;
    void OnLoaded() override;

protected:
    void Begin() override;

private:
    void Select() { GetTargets(Targets(), Type, Order, data); }
    void SetListening(TutorialBase& root);
    static void UpdateListeners();

    static inline PerRun<Ref<TutorialActionSetTarget>> Listeners;

    std::vector<Ref<EntityData>> kinds;
    std::vector<DatabaseCategory> categories;
};
ENUM(TutorialActionSetTarget::SortType, ByEntity, ByID, ByCategory)
ENUM(TutorialActionSetTarget::OrderType, NoChanged, LeftToRight, RightToLeft, Random, Reversed, CameraDistance,
     BottomToTop, TopToBottom)
