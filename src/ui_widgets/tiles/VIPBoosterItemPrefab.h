#pragma once

#include "economy/boosters/BoosterType.h"
#include "ui_widgets/tiles/ItemPrefab.h"

class BoosterBonus;
class BoosterSettings;

// The tile of a booster or one of its bonuses, or of a reward that a booster raises. Its hint describes the booster.
class VIPBoosterItemPrefab : public ItemPrefab {
    OBJECT(VIPBoosterItemPrefab, ItemPrefab)
public:
    using ItemPrefab::Init;
    // While its booster is held, the text has the bonus colour.
    void Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
              bool useFontColorSettings) override;
    // None leaves it empty, without a hint.
    void Init(const BoosterBonus* bonus);
    void Init(BoosterType type);

    // What the hint tells. A booster without settings leaves it as it is.
    void SetBoosterInfo(const BoosterBonus& bonus);
    void SetBoosterInfo(BoosterType type);
    void SetBoosterInfo(const BoosterSettings* settings);
    void SetBoosterInfo(std::string description, Sprite* icon);
    bool IsBoosterInfoEmpty() const;

    // Counts the text up to what the booster makes of it.
    void BonusMode(int from, int target);
    void ShowHint() override;

private:
    Color bonusColor;
    BoosterType booster = BoosterType::None;
    Ref<SceneObject> hintTarget;  // in place of the tile
    std::string boosterDescription;
    Ref<Sprite> boosterIcon;
};
