#pragma once

#include "economy/boosters/BonusAbility.h"

// Lends a level to other booster kinds.
class BonusBooster : public BonusAbility {
    OBJECT(BonusBooster, BonusAbility)
public:
    // That kind doesn't list this bonus itself.
    bool NoSelfActivation(BoosterType type) const;

    int LevelsLentTo(BoosterType type) const override { return int(std::ranges::count(raised, type)); }
    void OnLoaded() override;

protected:
    void OnActivate(const JsonObject&) override;
    void OnDeactivate() override;

private:
    BoosterType booster = BoosterType::None;  // stands for a list of one
    std::vector<BoosterType> boosters;

    std::vector<BoosterType> raised;
};
