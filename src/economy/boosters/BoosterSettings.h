#pragma once

#include "economy/boosters/BoosterBonus.h"

class VirtualGood;

// A booster kind: which of the bank's bundles grant it, and what it switches on.
class BoosterSettings : public Object {
    OBJECT(BoosterSettings, Object)
public:
    ::BoosterType BoosterType = ::BoosterType::None;
    Ref<Sprite> Icon;
    // Each of its bundles counts once, however often it is bought.
    bool cappedLevel = false;
    std::vector<std::string> containedInBundles;  // their tags
    std::vector<Ref<BoosterBonus>> Bonuses;

    std::string Description() const;
    bool IsContainedInBundle(std::string_view tag) const;
    bool IsContainedInBundle(const VirtualGood& good) const;
    bool Lists(const BoosterBonus& bonus) const;

    // As its bonuses see it. VIP sets it; unless silently, the bonuses follow at once.
    int Level() const { return level; }
    void SetLevel(int value, bool silent);
    void Deactivate();

    void OnLoaded() override;

private:
    int level = 0;
};
