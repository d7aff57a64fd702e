/*
 * Keeps the stock of one item topped up. nextTimer holds the clock second of the next piece, or
 * NoTimer while the stock is full. CheckCount sets it and queues Refill, which adds what is due
 * and calls CheckCount again; changes of the stock, the level or the clock lead there too.
 * Activation first makes up for the time since the save.
 */
#include "economy/boosters/BonusItem.h"

#include "core/language/Language.h"
#include "core/time/Clocks.h"
#include "core/time/Delay.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/ItemData.h"
#include "state/items/ItemDescription.h"
#include "state/items/PlayerItems.h"

FIELDS(BonusItem, Item, maxCountExp, cooldownExp)

bool BonusItem::GetTimerInfo(int itemId, int64_t& timer, int& cooldown) {
    timer = cooldown = NoTimer;
    for (const BonusItem* bonus : bonusTimers) {
        if (!bonus || bonus->ItemId() != itemId) continue;
        if (cooldown == NoTimer || bonus->Cooldown() < cooldown) cooldown = bonus->Cooldown();
        // nextTimer counts only while a refill is queued; a full stock contributes just its
        // cooldown.
        if (Delay::IsQueued(bonus) && (timer == NoTimer || bonus->nextTimer < timer)) timer = bonus->nextTimer;
    }
    return cooldown != NoTimer;
}

int BonusItem::ItemId() const { return Item ? Item->id : ::Item::NoKind; }
double BonusItem::Count() const { return PlayerItems::Current()->ItemCount(ItemId()); }

Sprite* BonusItem::Icon() const { return Item ? Item->icon.Get() : nullptr; }
std::string BonusItem::Title() const { return Item ? Language::Get(Item->Name()) : ""; }
std::string BonusItem::Description() const {
    return Item ? ExItemDescription::GetDecription(Item).text : "No item set";
}
std::string BonusItem::ExtraDescription() const { return Language::Get("BonusItem", Level(), MaxCount(), Cooldown()); }

void BonusItem::OnActivate(const JsonObject& data) {
    heard.To<&Self::OnItemsUpdate>(PlayerItems::OnGlobalItemsUpdate);
    heard.To<&Self::OnClockSetBack>(Clocks::OnSetBack);
    bonusTimers.push_back(this);
    // Limited to one cooldown from now, so a clock set back since the save can't stretch the wait.
    nextTimer = data.GetWithin<int64_t>("t", NoTimer, NoTimer, Clocks::Time() + Cooldown());
    if (double missing = MaxCount() - Count(); missing > 0) {
        // Without saved data the stock is filled up; with it only the overdue pieces come.
        double added = data ? std::min(missing, RefillsDue()) : missing;
        Give(added);
        Log::Info(Format("Added {0} items on load", added));
    }
    CheckCount();
}

void BonusItem::OnDeactivate() {
    heard.Stop();
    Delay::RemoveQueue(this);
    std::erase(bonusTimers, this);
}

void BonusItem::OnClockSetBack() {
    nextTimer = Clocks::Bounded(nextTimer, Cooldown());
    CheckCount();
}

double BonusItem::RefillsDue() const {
    // With the timer at 1000, a cooldown of 60 and the clock at 1130, 130 seconds are overdue:
    // floor(2.17) + 1 = 3 pieces. At the timer itself it is 1.
    int64_t overdue = nextTimer > 0 ? Clocks::Time() - nextTimer : 1;
    return overdue < 0 ? 0 : std::floor(float(overdue) / float(Cooldown())) + 1;
}

void BonusItem::Give(double count) const {
    PlayerItems::Current()->AddItem(ItemId(), count, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
}

void BonusItem::OnItemsUpdate(int id, double, SceneObject*) {
    if (id == ItemId()) CheckCount();
}

void BonusItem::CheckCount() {
    if (Count() >= MaxCount()) {
        nextTimer = NoTimer;
        Delay::RemoveQueue(this);
        return;
    }
    // NoTimer lies in the past too, so the first piece missing from a full stock starts a whole
    // cooldown; a timer still ahead is kept.
    if (Clocks::Time() >= nextTimer) nextTimer = Clocks::Time() + Cooldown();
    Delay::CallInQueueLate({this, [this] { Refill(); }}, this, nextTimer);
}

void BonusItem::Refill() {
    // It comes a frame after it has left the queue, where it could have been called off.
    if (!IsActive() || nextTimer == NoTimer) return;
    // The game may have been in the background for several.
    const double due = std::min(MaxCount() - Count(), RefillsDue());
    // Moved by whole cooldowns to keep the rhythm, 1000 to 1180 for 3 pieces of 60, and before
    // Give, whose update may reach CheckCount and would find a passed time.
    nextTimer += int64_t(due) * Cooldown();
    Give(due);
    CheckCount();
}
