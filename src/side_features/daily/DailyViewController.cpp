/*
 * Keeps the chest's picture and countdown in step with its EntityDailyDefault. Init ties the view
 * to one entity and subscribes to its events, and from then on CheckState redraws the chest
 * whenever the entity tells what is to be shown. The timer, where there is one, follows the
 * clock's ticks and the language.
 */
#include "side_features/daily/DailyViewController.h"

#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "entities/repair/ComponentRepairableData.h"
#include "side_features/daily/EntityDailyDefault.h"
#include "side_features/delivery/BoxViewController.h"
#include "state/player/Player.h"
#include "ui_widgets/switches/AnimatorEventReciever.h"

FIELDS(DailyViewController, _animator, tagHasReward, tagOpeningEnd, chest, itemDropPoint, timer)

void DailyViewController::Init(EntityBase* entity, EntityData&) {
    // Only the first fitting entity is taken. A second Init returns here, before it could
    // subscribe the handlers again, and so does an entity of another type.
    if (owner || !(owner = dynamic_cast<EntityDailyDefault*>(entity))) return;
    owner->dropTarget = itemDropPoint;
    if (timer) {
        Clocks::OnTick.Add<&DailyViewController::ShowTimer>(this);
        LanguageReciever::OnLanguageChanged.Add<&DailyViewController::OnLanguageChanged>(this);
        ShowTimer();
    }
    owner->OnShowReady.Add<&DailyViewController::CheckState>(this);
    owner->OnShowCollected.Add<&DailyViewController::CheckState>(this);
    // Heard only while a repair is due, since OnRepaired removes the subscription after its own
    // entity's repair.
    if (auto* repair = owner->GetData<ComponentRepairableData>(); repair && repair->NeedsRepair())
        ComponentRepairable::OnRepaired.Add<&DailyViewController::OnRepaired>(this);
    chest->EventReciever()->onEvent.Add<&DailyViewController::OnChestEvent>(this);
    // Nobody is told what a friend's holds.
    if (owner->IsCollected() || !Player::IsCurrent(owner->GetPlayer())) Delay::Call({this, [this] { chest->Hide(); }});
}

// From an hour on, the seconds aren't told.
void DailyViewController::ShowTimer() {
    constexpr int minute = 60, hour = 3600;
    const int left = Player::TimeTillDateChange();
    // With 5025 seconds left, 5025 % 60 = 45 is cut off and 4980 is told. With 3599 left, each
    // second is told.
    const int told = left < hour ? left : left - left % minute;
    // The text is set only when the told value changes, so from an hour on it is rewritten once a
    // minute, not at every tick.
    if (std::exchange(shownSeconds, told) != told) timer->SetText(Language::SecToTime(told));
}

void DailyViewController::OnLanguageChanged() {
    // Forgets what was shown. Otherwise ShowTimer would find the same time and leave the text in
    // the old language.
    shownSeconds = -1;
    ShowTimer();
}

void DailyViewController::OnRepaired(EntityBase& entity) {
    // The event is shared by all repairs, so those of other entities are passed over and the
    // subscription stays.
    if (&entity != owner) return;
    ComponentRepairable::OnRepaired.Remove<&DailyViewController::OnRepaired>(this);
    Delay::Call({this, [this] { CheckState(); }});
}

void DailyViewController::CheckState() {
    using State = BoxViewController::State;
    const bool isReady = !owner->IsCollected();
    // The bonus is asked for anew each time, as its count may have changed with the player's level
    // or friends.
    chest->Init(nullptr, owner->TodaysBonus(), {});
    _animator->SetBool(tagHasReward, isReady);
    if (isReady) chest->Set(State::HasReward, true);
    else Delay::Call({this, [this] { chest->Set(State::Empty, true); }});
}

void DailyViewController::OnChestEvent(const std::string& name) {
    if (name == tagOpeningEnd) chest->Set(BoxViewController::State::Empty, false);
}
