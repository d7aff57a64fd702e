/*
 * Limits how many customers are served at once and how often new ones may come. TakePosition
 * enters a customer in ActivePool and usually spends a token; FreePosition strikes him out and may
 * give the token back. Both raise OnQuestPoolChanged when something changed for the pool, and this
 * leads to StartCooldown, whose routine Refill returns tokens one by one. Save and Load carry the
 * tokens and the due time from session to session. Apart from that, customers get their paths when
 * they are created, and RestoreNPC sets their number right after a farm has loaded.
 */
#include "game_economy/customers/CustomerSpawner.h"

#include "core/collections/ExList.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "game_economy/customers/EntityCustomer.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "state/player/PlayerData.h"
#include "town/units/UnitPathPosition.h"

FIELDS(CustomerSpawner::UnitPathInfo, Unit, Path, CustomQuestPoint)
FIELDS(CustomerSpawner, maxCustomers, customerCategory, questPoolSize, questPoolCooldown, PlayerBase, Pathes)

static constexpr std::string_view PoolKey = "cswn";

void CustomerSpawner::OnWake() {
    // The static questions about sizes, times and paths go through this, and answer 0, -1 or null
    // as long as it is empty.
    instance = this;
    OnQuestPoolChanged.Add<&CustomerSpawner::StartCooldown>(this);
    PlayerBase.Init();
    for (UnitPathInfo& info : Pathes) {
        info.Path.Init();
        info.CustomQuestPoint.Init();
    }
    Player::OnLoaded.Add<&CustomerSpawner::RestoreNPC>(this);
}

void CustomerSpawner::OnEnable() {
    heard.To<&Self::FillData>(EntityBase::OnEntityCreate);
    heard.To<&Self::OnPlayerLeveled>(Player::OnLevelUp);
    // The state is stored in the save under PoolKey, so with another key the present saves would
    // no longer be found.
    PlayerData::SerializationSubscribe(
        PoolKey, this, [this](Player&) { return JsonValue(Save()); },
        [this](Player&, const JsonValue& saved) { Load(saved.AsObject()); }, {.CallBeforeDeserialize = true});
}

void CustomerSpawner::OnDisable() {
    heard.Stop();
    PlayerData::SerializationUnsubscribe(PoolKey);
}

// Positions

uint8_t CustomerSpawner::MaxCustomers() { return instance ? instance->maxCustomers : 0; }

bool CustomerSpawner::IsActive(const EntityBase& entity) { return ExList::Contains(ActivePool, &entity); }

bool CustomerSpawner::CanTakePosition(const EntityBase& entity, bool onlyTradeSpace) {
    // With no tokens and 2 of 3 places taken, a customer is normally refused, but let in with
    // onlyTradeSpace.
    if (currentQuestPool <= 0 && !onlyTradeSpace) return false;
    return ActivePool.size() < MaxCustomers() && !IsActive(entity);
}

void CustomerSpawner::TakePosition(EntityBase& entity, bool forFree) {
    // Taking a place twice costs one token. Neither free places nor tokens are checked here, so
    // CanTakePosition has to be asked before.
    if (IsActive(entity) || entity.GetPlayer() != Player::Active()) return;
    // Entered before the token is spent, because the change leads to StartCooldown, which counts
    // those in the pool. With a size of 5, the first customer leaves 4 tokens, and 4 >= 5 - 1
    // starts no wait; in the other order one would start too early.
    ActivePool.push_back(&entity);
    // Somebody whose orders are authored comes to an empty pool, too.
    if (!forFree) SetCurrentQuestPool(std::max(currentQuestPool - 1, 0));
}

void CustomerSpawner::FreePosition(EntityBase& entity, bool redeemPoint) {
    if (!IsActive(entity)) return;
    std::erase(ActivePool, &entity);
    // Without a refund the count stays the same, but a token is now missing: 4 tokens of 5 and
    // nobody at the counter. The event is therefore raised by hand, so that the wait begins.
    if (redeemPoint) SetCurrentQuestPool(currentQuestPool + 1);
    else OnQuestPoolChanged(currentQuestPool);
}

// Tokens

static int EvaluateForLevel(const Expression& formula) {
    const Player* player = Player::Active();
    // Before there is a player, the formulas are worked out for level 1.
    return formula.EvaluateToInt({{"L", player ? player->Level() : 1}});
}

int CustomerSpawner::QuestPoolSize() { return instance ? EvaluateForLevel(instance->questPoolSize) : 0; }
int CustomerSpawner::QuestPoolCooldown() { return instance ? EvaluateForLevel(instance->questPoolCooldown) : 0; }

void CustomerSpawner::SetCurrentQuestPool(int value) {
    // Listeners hear of real changes only; setting the same value again is silent.
    if (std::exchange(currentQuestPool, value) != value) OnQuestPoolChanged(value);
}

int64_t CustomerSpawner::QuestPoolUpdateTime() {
    // -1 means that no token is on its way.
    return instance && instance->cooldownRoutine ? instance->questPoolUpdateTime : -1;
}

// Those at the counter count: their tokens are spent, but not missing yet.
void CustomerSpawner::StartCooldown(int tokens) {
    if (tokens >= QuestPoolSize() - std::ssize(ActivePool)) return;
    // A due time that still lies ahead is kept, so spending more tokens doesn't push the next one
    // back.
    if (questPoolUpdateTime <= Clocks::Time()) questPoolUpdateTime = Clocks::Time() + QuestPoolCooldown();
    StartRoutine(cooldownRoutine, Refill());
}

// No longer than a wait that begins now, also when the device's clock is set back. The same holds at loading.
Routine CustomerSpawner::Refill() {
    // Waiting a frame keeps the token from arriving inside the call that started the wait, even if
    // it is due already.
    co_await NextFrame();
    for (; Clocks::Time() < questPoolUpdateTime; co_await Seconds(1))
        questPoolUpdateTime = Clocks::Bounded(questPoolUpdateTime, QuestPoolCooldown());
    // Emptied before the count changes, since that change may start the next wait and store it in
    // this same handle. Emptied afterwards, the new wait would be lost.
    cooldownRoutine = {};
    SetCurrentQuestPool(currentQuestPool + 1);
    StartCooldown(currentQuestPool);
}

void CustomerSpawner::OnPlayerLeveled(Player&) {
    constexpr int secondsToNext = 60;
    // A level may also enlarge the pool. One token comes at once, and if more are lacking, a wait
    // of 600 seconds is cut to 60, while one of 20 stays. Refill reads the due time anew in each
    // round, so a running wait follows.
    if (currentQuestPool < QuestPoolSize()) SetCurrentQuestPool(currentQuestPool + 1);
    if (currentQuestPool < QuestPoolSize())
        questPoolUpdateTime = std::min(Clocks::Time() + secondsToNext, questPoolUpdateTime);
    StartCooldown(currentQuestPool);
}

// A token that is due comes only with the next look at the clock, and until then its time is still needed.
JsonObject CustomerSpawner::Save() const {
    // Customers at the counter are saved as unspent tokens, because Load empties ActivePool: 3
    // tokens and 2 customers are stored as 5.
    JsonObject json{{"c", currentQuestPool + int(ActivePool.size())}};
    if (cooldownRoutine || questPoolUpdateTime > Clocks::Time()) json.Set("t", questPoolUpdateTime);
    return json;
}

void CustomerSpawner::Load(const JsonObject& saved) {
    ActivePool.clear();
    cooldownRoutine.Stop();
    const int size = QuestPoolSize(), cooldown = QuestPoolCooldown();
    const int64_t now = Clocks::Time();
    currentQuestPool = saved.GetWithin("c", size, 0, size);
    questPoolUpdateTime = saved.GetWithin<int64_t>("t", 0, 0, now + cooldown);
    // Makes up for the time away. With a cooldown of 100, a due time of 750 and the clock at 1000,
    // the tokens of 750, 850 and 950 are added, and the next is due at 1050. If no time was saved,
    // a full wait begins now.
    while (currentQuestPool < size) {
        if (questPoolUpdateTime <= 0) questPoolUpdateTime = now + cooldown;
        if (questPoolUpdateTime >= now) break;
        ++currentQuestPool;
        questPoolUpdateTime += cooldown;
    }
    StartCooldown(currentQuestPool);
}

// The customers of a farm

const CustomerSpawner::UnitPathInfo* CustomerSpawner::UnitPath(const EntityData* kind) {
    if (!instance || !kind) return nullptr;
    for (const UnitPathInfo& info : instance->Pathes)
        if (info.Unit == kind) return &info;
    return nullptr;
}

void CustomerSpawner::AddLackingNPC() {
    for (EntityData* kind : EntityDatabase::Instance()) {
        auto isItsEntry = [&](const UnitPathInfo& info) { return info.Unit == kind; };
        // The new entry names just the kind; its path and point start out empty.
        if (kind->Category() == customerCategory && std::ranges::none_of(Pathes, isItsEntry)) Pathes.push_back({kind});
    }
}

void CustomerSpawner::FillData(EntityBase& entity) {
    auto* customer = dynamic_cast<EntityCustomer*>(&entity);
    const UnitPathInfo* info = customer ? UnitPath(&entity.GetEntityData()) : nullptr;
    // Customers without a point of their own use the shared PlayerBase.
    if (info) customer->SetPath(info->CustomQuestPoint.IsEmtpy() ? PlayerBase : info->CustomQuestPoint, info->Path);
}

void CustomerSpawner::RestoreNPC(Player& player, bool) {
    PlayerEntities& farm = *PlayerEntities::Get(&player);
    // A new farm has none yet, and that is no fault.
    const bool hasSome = std::ranges::any_of(
        Pathes, [&](const UnitPathInfo& info) { return info.Unit && !farm.GetEntities(info.Unit).empty(); });
    for (const UnitPathInfo& info : Pathes) {
        if (!info.Unit) continue;
        // A copy, so that destroying entities doesn't disturb the loop.
        auto found = farm.GetEntities(info.Unit).ToVector();
        size_t left = found.size();
        for (EntityBase* extra : found | std::views::reverse) {
            // Goes from the last to the first and leaves one. Of three ordinary ones, left falls
            // to 2 and 1 for the two destroyed, and to 0 for the first, who stays. A default one
            // is skipped before the countdown, so with one of those and two others, both others
            // go.
            if (extra->IsDefault() || --left == 0) continue;
            Log::Warning("Removing extra NPC of type " + info.Unit->Name());
            extra->Destroy(false, true);
        }
        // A kind that has nobody gets one at a random point of its path; without a path it is
        // passed over.
        UnitPathPosition* origin = found.empty() ? info.Path.GetRandom() : nullptr;
        if (!origin) continue;
        EntityBase* made = EntityBase::Create(info.Unit, origin->GetRandomPoint(), 0, &farm);
        auto* customer = dynamic_cast<EntityCustomer*>(made);
        // The entity stays on the farm even if it may not be shown yet; just its view is taken
        // away.
        if (made && !(customer && customer->IsShowAllowed())) made->ViewObjectDestroy();
        // hasSome was settled before the loop, so customers made here don't cause warnings on a
        // new farm.
        if (hasSome) Log::Warning(Format("Found missing NPC {0}. Restoring.", info.Unit->Name()));
    }
}
