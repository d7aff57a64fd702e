/*
 * Shows a run of daily rewards and collects today's when it closes. Open picks the entity and
 * mode, OnOpen wires the buttons, and ShowDays fills the rows and reveals them one after another.
 * The buttons themselves give nothing: they lead to closing, and OnClose calls DoCollect. The
 * chosen entity is held in entityDaily from Open until OnClose.
 */
#include "side_features/daily/UIDailyBonus.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Frame.h"
#include "entities/repair/ComponentRepairableData.h"
#include "presentation/switching/ModeSwitcher.h"
#include "side_features/daily/DayItemPrefab.h"
#include "side_features/daily/EntitySubscribtion.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemData.h"
#include "ui/lists/GUIList.h"
#include "ui_widgets/buttons/UIVideoButton.h"

FIELDS(UIDailyBonus, daysList, takeButton, closeButton, takeBonusButton, shineEffect, modeSwitcher, VIPList,
       switchVIPListBySubscribe)

static constexpr float DayInterval = 0.05f;

void UIDailyBonus::OnWake() { instance = this; }

EntityDaily* UIDailyBonus::Entity() const { return entityDaily; }

void UIDailyBonus::SetMode(DailyModes value) {
    mode = value;
    if (modeSwitcher) modeSwitcher->SetMode(value);
}

// The first club among the player's entities, or null if he has none.
static EntitySubscribtion* ClubOf(const Player* player) {
    for (EntityBase* entity : PlayerEntities::Get(player)->GetEntities())
        if (auto* club = dynamic_cast<EntitySubscribtion*>(entity)) return club;
    return nullptr;
}

bool UIDailyBonus::Open(EntityBase* entity) {
    auto* given = dynamic_cast<EntityDaily*>(entity);
    // An open window is refused too, so that the entity it will collect from isn't exchanged under
    // it.
    if (!given || given->CurrentEntityState() == EntityState::BROKEN || IsOpened()) return false;
    if (auto* repair = given->GetData<ComponentRepairableData>(); repair && repair->NeedsRepair()) return false;

    // With the switch set, the club's rewards are shown whichever entity was given. Without a club
    // the given one's are, though still in Subscribe mode.
    EntitySubscribtion* club = switchVIPListBySubscribe ? ClubOf(Player::Current()) : nullptr;
    SetMode(switchVIPListBySubscribe || dynamic_cast<EntitySubscribtion*>(given) ? DailyModes::Subscribe
                                                                                 : DailyModes::Default);
    return OpenFor(entityDaily, club ? club : given);
}

void UIDailyBonus::OnOpen() {
    if (!entityDaily) return Close();
    const bool isWaiting = !entityDaily->IsCollected();
    takeButton->GetObject().SetActive(isWaiting);
    heard.To<&WindowBase::CloseAll>(takeButton->OnClick);
    takeBonusButton->GetObject().SetActive(isWaiting);
    takeBonusButton->Init({this, [this] { Close(); }}, "daily_bonus");
    heard.To<&WindowBase::CloseAll>(closeButton->OnClick);
    // An earlier ShowDays still waiting would go on revealing rows beside the new one.
    StopAllRoutines();
    StartRoutine(ShowDays());
}

Routine UIDailyBonus::ShowDays() {
    daysList->Clear();
    shineEffect->Stop();
    const ItemList bonuses = entityDaily->BonusList();
    const int days = int(bonuses.size()), today = entityDaily->BonusPosition;
    const bool isTaken = entityDaily->IsCollected();
    for (int day = 0; day < days; ++day) {
        const Item& bonus = bonuses[size_t(day)];
        auto& row = *daysList->GetItem<DayItemPrefab>(day);
        // Days before today count as taken. With today at 2 and not yet taken, rows 0 and 1 are
        // ticked, 2 is the current day and the rest are to come.
        row.Show(day, today, bonus, day < today || (day == today && isTaken), false, day == days - 1,
                 std::ranges::count(VIPList, Ref(bonus.Data())) > 0);
        // Only the panel is hidden. The row stays in the list, so its place and size can be
        // settled before it is revealed.
        row.SetActive(false);
    }
    for (int day = 0; day < days; ++day) {
        co_await Seconds(DayInterval);  // first of all, for the rows to be laid out
        auto& row = *daysList->GetItem<DayItemPrefab>(day);
        row.SetActive(true);
        // Only now is the row's frame measured, after the wait, so the effect fits its final
        // place. A reward already taken gets none.
        if (day == today && !isTaken) Shine(row.GetFrame());
    }
}

// The effect is authored for a row of that size.
void UIDailyBonus::Shine(const Frame& day) {
    constexpr float authoredSize = 130;
    const Vector2 size = day.Size();
    shineEffect->GetObject().SetPosition(day.GetObject().ToWorld(Vector3(day.GetRect().Center(), 0)));
    // The result is 2 for each 130 units of a side: a row of 260 by 130 gives 4 by 2.
    shineEffect->SetShapeScale(Vector3(size.x / authoredSize, size.y / authoredSize, 0) * 2.f);
    shineEffect->Play();
}

void UIDailyBonus::OnClose() {
    StopAllRoutines();
    heard.Stop();
    // Cleared before collecting, so listeners of DoCollect find the window without an entity. Any
    // way of closing takes the reward, and one already taken is turned away by DoCollect itself.
    if (EntityDaily* shown = std::exchange(entityDaily, nullptr)) shown->DoCollect();
}
