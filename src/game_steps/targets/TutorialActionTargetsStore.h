#pragma once

#include "quests/steps/PerRun.h"
#include "quests/steps/TutorialStage.h"

// Puts both lists of targets into a slot, or takes them from it. A script's own slots last for its run.
class TutorialActionTargetsStore : public TutorialAction {
    OBJECT(TutorialActionTargetsStore, TutorialAction)
public:
    static constexpr std::string_view Name = "Targets/StoreTargets";

    static constexpr int StoreSize = 5;
    enum class StoreAction : int32_t { Replace, Add, Clear, Load };

    int Slot = 0;
    StoreAction Action = StoreAction::Replace;
    bool UseGlobalStorage = false;  // the slots that all scripts share, until the game is left

    std::string Autoname() const override;

protected:
    void Begin() override;

private:
    struct StoredData {
        TargetList Entities;
        UITargetList UI;
    };
    using Slots = std::array<StoredData, StoreSize>;

    Slots& ChosenSlots();
    void Apply(StoredData& slot);

    static PerRun<Slots> Store;
    static Slots GlobalStore;
};
ENUM(TutorialActionTargetsStore::StoreAction, Replace, Add, Clear, Load)
