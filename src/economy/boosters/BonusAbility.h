#pragma once

#include "core/language/StringLocale.h"
#include "economy/boosters/BoosterBonus.h"

// A bonus with an authored picture and texts. By itself it does nothing: features ask whether its kind is held.
class BonusAbility : public BoosterBonus {
    OBJECT(BonusAbility, BoosterBonus)
public:
    Sprite* Icon() const override;
    std::string Title() const override { return title.Text(); }
    std::string Description() const override { return infoText.Text(); }
    std::string ExtraDescription() const override { return {}; }

private:
    Ref<Sprite> icon;
    StringLocale title, infoText;
};
