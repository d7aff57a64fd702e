/*
 * Hands out one reward per game day from a list and remembers the place in it. DoCollect gives
 * today's and marks it taken; SkipToNextDay moves the place on and makes the next one ready. The
 * date change is noticed when the entity is saved or loaded. Views follow through OnShowReady and
 * OnShowCollected, which SetIsCollected raises on a change and Refresh repeats.
 */
#include "side_features/daily/EntityDaily.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "entities/repair/Repairs.h"
#include "online/social/SocialManager.h"
#include "state/items/PlayerItems.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(EntityDaily, bonusList)

static constexpr uint8_t ClickablePriority = 10;

void EntityDaily::Init() {
    Base::Init();
    map = GetData<ComponentMapObjectData>();
    if (map) map->IsClickableSet(this, true, ClickablePriority);
}

void EntityDaily::OnViewEnable() {
    Base::OnViewEnable();
    if (Player::IsCurrent(GetPlayer())) Refresh();
}

void EntityDaily::Refresh() {
    if (ViewObject()) isCollected ? OnShowCollected() : OnShowReady();
}

void EntityDaily::SetIsCollected(bool value) {
    if (std::exchange(isCollected, value) != value) value ? OnShowCollected() : OnShowReady();
}

ItemList EntityDaily::BonusList() const {
    return ItemDynamic::AsItems(bonusList, {{"L", Player::Current()->Level()}, {"F", SocialManager::friends.size()}});
}

Item EntityDaily::TodaysBonus() const {
    const ItemList bonuses = BonusList();
    if (bonuses.empty()) return nullptr;
    return BonusPosition >= 0 && BonusPosition < std::ssize(bonuses) ? bonuses[size_t(BonusPosition)] : bonuses[0];
}

void EntityDaily::DoCollect() {
    if (isCollected || !Repairs::IsAtHome(*this)) return;
    // The list has become shorter since.
    if (BonusPosition < 0 || BonusPosition >= std::ssize(BonusList())) StartOver();
    // Marked before anything is given: a listener that calls DoCollect again is turned away by the
    // first check, and the reward is added once.
    SetIsCollected(true);
    OnBeforeCollected();
    if (const Item bonus = TodaysBonus())
        PlayerItems::Current()->AddItem(bonus, dropTarget ? dropTarget.Get() : ViewGameObject(), ProcessMethod::NoCheck,
                                        DisplayType::Drop);
    // Set by the run's first reward and kept by the later ones, so the whole run is measured from
    // that midnight.
    if (!firstCollectDate) firstCollectDate = Clocks::DateTimeNow().Date();
    OnCollected();
}

void EntityDaily::StartOver() {
    BonusPosition = 0;
    firstCollectDate.reset();
}

void EntityDaily::SkipToNextDay() {
    const int days = int(BonusList().size());
    // With 7 rewards and the first taken on the 1st, the run is over once midnight of the 8th has
    // passed, however few were taken.
    const bool isOver = firstCollectDate && Clocks::DateTimeNow() > firstCollectDate->AddDays(days);
    if (isOver || BonusPosition >= days) StartOver();
    else if (!isCollected) return;
    else if (++BonusPosition >= days) StartOver();
    SetIsCollected(false);
}

JsonObject EntityDaily::Serialize() {
    // Moved on before the fields are written, or the save would hold yesterday's state.
    if (Player::Current()->IsDateChangedNow()) SkipToNextDay();
    JsonObject json = Base::Serialize();
    json.Set("cl", isCollected);
    json.Set("b", BonusPosition);
    if (firstCollectDate) json.Set("dt", firstCollectDate->ToBinary());
    return json;
}

void EntityDaily::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    isCollected = json.Get("cl", false);
    BonusPosition = json.GetIndex("b", BonusList().size(), 0);
    firstCollectDate.reset();
    if (int64_t saved = 0; json.Read("dt", saved)) firstCollectDate = DateTime::FromBinary(saved).Date();
    // Last, since it works on the fields just read.
    if (GetPlayer()->IsDateChanged()) SkipToNextDay();
}
