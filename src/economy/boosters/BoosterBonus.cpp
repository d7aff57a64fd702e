/*
 * Works out a bonus's level anew and turns the change into a hook: 0 to 2 calls OnActivate, 2 to 3
 * OnLevelChanged, 3 to 0 OnDeactivate.
 */
#include "economy/boosters/BoosterBonus.h"

#include "economy/boosters/VIP.h"
#include "engine/object/Fields.h"

FIELDS(BoosterBonus, name)

BoosterBonus* BoosterBonus::FindAsset(std::string_view name) {
    if (const VIP* vip = VIP::Instance())
        for (BoosterBonus* bonus : vip->Bonuses)
            if (bonus && bonus->name == name) return bonus;
    return nullptr;
}

void BoosterBonus::Activate() {
    int former = std::exchange(level, CalculateLevel());
    if (level == former) return;
    if (former == 0) return OnActivate(currentSave);
    if (level > 0) return OnLevelChanged();
    // Taken before OnDeactivate can clear anything; the next OnActivate receives it.
    currentSave = Serialize();
    OnDeactivate();
}

// Unlike Activate, this leaves currentSave as it was.
void BoosterBonus::Deactivate() {
    if (std::exchange(level, 0) > 0) OnDeactivate();
}

int BoosterBonus::CalculateLevel() const {
    // Summed in 64 bits, so that several large levels don't overflow an int on the way.
    int64_t sum = 0;
    for (const BoosterSettings* kind : VIP::Instance()->Settings)
        if (kind->Lists(*this)) sum += kind->Level();
    return TruncateTo(double(sum));
}
