/*
 * Spawns the collectables and settles their collects. Activation checks a group's conditions, then
 * creates entities itself or passes a template group on to its areas; a group that lacks only its
 * quest waits in subscribed until a quest begins. A collect is first put to the listeners, then
 * paid, taken off Usages and counted, and an object's collect also schedules one new attempt.
 * Usages and the areas are cleared before a player is loaded.
 */
#include "tourists/clickers/ClickerManager.h"

#include "camera/sound/Sound.h"
#include "core/Messages.h"
#include "core/collections/ExList.h"
#include "core/geometry/ExBounds.h"
#include "core/language/ExLocalization.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestManager.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/PlayerItems.h"
#include "tourists/clickers/ClickerArea.h"
#include "tourists/clickers/ClickerObject.h"
#include "tourists/clickers/ClickerSavedata.h"
#include "tourists/clickers/EntityClicker.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/areas/AreaManager.h"

FIELDS(ClickerManager)

static bool HasLevelFor(const ClickerGroup& group) {
    return Player::Current() && Player::Current()->Level() >= group.UnlockLevel;
}

static void CountCollect(ClickerGroup& group) {
    if (ClickerSavedata* counts = ClickerSavedata::Current()) counts->AddClick(&group);
}

void ClickerManager::OnWake() {
    constexpr size_t usualAreas = 32;
    // The base adopts groups and areas first, so Instance() doesn't lead to this manager before
    // its tables are filled.
    Base::OnWake();
    instance = this;
    indexList.reserve(usualAreas);
    Player::OnBeforeLoad.Add<&ClickerManager::DoClear>(this);
}

void ClickerManager::OnStart() {
    constexpr int preload = 2;
    Pool& pool = Pool::Get(ClickerObjectBase::PoolName);
    // A member without a template is preloaded as DefaultObject; when that is missing too, it is
    // skipped.
    for (const PrefabGroup* group : temps)
        for (const ClickerObjectInfo* member : group->Clickers)
            if (const ClickerObject* original = member->Template() ? member->Template() : DefaultObject.Get())
                pool.Add(original->GetObject(), preload);
}

void ClickerManager::DoClear() {
    for (ClickerGroup* group : AllGroups()) group->Usages = 0;
    for (ClickerArea* area : areas)
        if (area) area->Clear();
}

// Conditions

bool ClickerManager::ConditionsHold(const ClickerGroup& group) {
    if (!HasLevelFor(group)) return false;
    const QuestManager* quests = QuestManager::Current();
    // A group without a required quest passes even when there is no quest manager; one with a
    // quest then fails.
    return !group.QuestRequired || (quests && quests->IsPlayingOrComplete(group.QuestRequired));
}

bool ClickerManager::CheckConditions(ClickerGroup& group) {
    if (ConditionsHold(group)) return true;
    // The handler is added together with the first waiting group, so a second one doesn't register
    // it again. A group that lacks the level isn't kept, and needs another activation later.
    if (HasLevelFor(group) && ExList::AddOnce(subscribed, &group) && subscribed.size() == 1)
        QuestManager::OnQuestBegin.Add<&ClickerManager::TryLaunch>(this);
    return false;
}

void ClickerManager::TryLaunch(QuestActionsOrder&, bool) {
    // The loop runs over a copy, because launched groups are erased from subscribed on the way. A
    // group that still fails stays in the list, and checking it again adds neither it nor the
    // handler twice.
    const std::vector<Ref<ClickerGroup>> waiting = subscribed;
    for (ClickerGroup* group : waiting | std::views::reverse)
        if (CheckConditions(*group)) {
            ActivateAuto(group);
            std::erase(subscribed, group);
        }
    // The handler goes with the last waiting group; the next one to wait brings the size to 1 and
    // adds it again.
    if (subscribed.empty()) QuestManager::OnQuestBegin.Remove<&ClickerManager::TryLaunch>(this);
}

// Spawning

void ClickerManager::Activate() {
    for (ClickerGroup* group : AllGroups()) ActivateAuto(group);
}

void ClickerManager::ActivateAuto(ClickerGroup* group) {
    if (auto* entities = dynamic_cast<EntityGroup*>(group)) Activate(*entities);
    else if (auto* templates = dynamic_cast<PrefabGroup*>(group)) Activate(*templates);
}

void ClickerManager::Activate(EntityGroup& group, const EntityClicker*) {
    // During a visit the open land is the friend's, and the visitor's own farm isn't saved.
    if (!CheckConditions(group) || !Player::IsAtHome()) return;
    const AreaManager* land = AreaManager::Instance();
    if (!land || land->AreasUnlocked.empty() || group.Clickers.empty()) return;

    // Usages wouldn't do: those that a save brought back aren't among them.
    for (int missing = group.AllowedCount() - int(GetGroupEntities(&group).size()); missing > 0; --missing) {
        EntityData* kind = ExList::GetRandom(group.Clickers);
        const Vector3 place = ExBounds::GetRandomPoint(ExList::GetRandom(land->AreasUnlocked)->ZoneBorder(), true);
        // A failed creation isn't retried, and doesn't raise Usages. With 5 allowed and 3 alive
        // there are two rounds; if one of them fails, Usages grows by 1.
        if (EntityBase::Create(kind, place, 0, PlayerEntities::Current())) ++group.Usages;
    }
}

void ClickerManager::Activate(const EntityClicker& entity) { Activate(entity.GetEntityData(), &entity); }

void ClickerManager::Activate(const EntityData& kind, const EntityClicker* exclude) {
    if (EntityGroup* group = FindGroupOrWarn(kind)) Activate(*group, exclude);
}

EntityGroup* ClickerManager::FindGroupOrWarn(const EntityData& kind) const {
    EntityGroup* group = FindGroup(&kind);
    if (!group) Log::Warning(Format("Clicker {0} is not in any groups!", kind.Name()));
    return group;
}

void ClickerManager::Activate(PrefabGroup& group) {
    const AreaList* linked = CheckConditions(group) ? GetSpawner(group.Index()) : nullptr;
    if (!linked) return;
    // The positions are shuffled, not the linked list itself: 0, 1, 2 may become 2, 0, 1. The
    // areas share the group's limit, so a fixed order would favour the first. The member vector
    // keeps its storage between calls.
    indexList.resize(linked->size());
    std::iota(indexList.begin(), indexList.end(), 0);
    for (size_t place : ExList::Shuffle(indexList))
        if (ClickerArea* area = (*linked)[place]) area->Activate(group.Index(), false);
        else Log::Info("link not initialized", this);
}

void ClickerManager::ActivateOne(PrefabGroup& group) {
    const AreaList* linked = CheckConditions(group) ? GetSpawner(group.Index()) : nullptr;
    // Just one area is drawn; if its attempt fails, no other is tried.
    if (ClickerArea* area = linked ? ExList::GetRandom(*linked) : nullptr) area->Activate(group.Index(), true);
}

void ClickerManager::Deactivate(ClickerGroup* group) {
    // Entities that a save brought back were never added to Usages, so collecting them would push
    // it below 0 without this bound.
    if (group) group->Usages = std::max(group->Usages - 1, 0);
}

// Collecting

bool ClickerManager::DoClick(EntityClicker& entity) {
    EntityGroup* group = FindGroupOrWarn(entity.GetEntityData());
    // A refusal comes before anything is paid or counted, so it leaves the group as it was.
    if (!group || !OnClicked.All(true, *group, &entity, entity.ViewGameObject())) return false;
    Settle(*group, entity.ViewGameObject());
    CountCollect(*group);
    return true;
}

bool ClickerManager::DoClick(ClickerObject& object) {
    constexpr float soonestRespawn = 5, latestRespawn = 10;
    PrefabGroup* group = object.Group();
    if (!group) return false;
    const int land = AreaManager::AreaGet(object.GetObject().Position());
    // Locked land refuses before the listeners are asked.
    if (group->NeedUnlockArea && !AreaManager::GetUnlocked(land)) return false;
    if (!OnClicked.All(true, *group, object.Info, &object.GetObject())) return false;
    Settle(*group, &object.GetObject());
    if (object.Area) object.Area->Deactivate(object);
    CountCollect(*group);
    // The collect is already counted when the timer fires after 5 to 10 seconds, so the limits
    // take it into account. The timer captures the group and not the object, which may be back in
    // the pool by then. ActivateOne checks the conditions again.
    CallTimeout([this, group] { ActivateOne(*group); }, Random::Range(soonestRespawn, latestRespawn));
    return true;
}

// Whether the drop fitted isn't reported back, so the collect counts either way.
void ClickerManager::Settle(ClickerGroup& group, SceneObject* source) {
    if (PlayerItems* items = PlayerItems::Current()) PayDrop(*items, group.Drop, source);
    Sound::Play(group.CollectSound);
    Deactivate(&group);
}

void ClickerManager::PayDrop(PlayerItems& items, const ItemList& drop, SceneObject* source) {
    if (items.AddItems(drop, source, ProcessMethod::Reject)) return;
    if (const ItemStorage* full = items.GetStorageTight(drop, ProcessMethod::Reject))
        Messages::Show(Language::Get("clickers_no_room", ExLocalization::CapitalLocalize(full->StorageName())));
}

Routine ClickerManager::ShowAppearTimer(Ref<PrefabGroup> group) {
    const ClickerSavedata* counts = ClickerSavedata::Current();
    if (!group || !counts) co_return;
    const double due = counts->GetNextTimeAppear(group);
    if (due < Clock::Now()) co_return;

    int seconds = TruncateTo(due - Clock::Now());
    std::string text = Language::Get("clickers_not_found", Language::SecToTime(seconds));
    SoaringText::Show(text);
    while (true) {
        co_await NextFrame();
        // Another message may have taken its place.
        if (!SoaringText::Instance() || !SoaringText::Instance()->Shows(text)) co_return;
        // The text is rebuilt when the whole second changes: 90.7 and 90.2 both give 90, and 89.9
        // gives 89. The variable text has to change with it, because the check above compares it
        // with what is shown.
        if (int left = TruncateTo(due - Clock::Now()); std::exchange(seconds, left) != left) {
            text = Language::Get("clickers_not_found", Language::SecToTime(seconds));
            SoaringText::Instance()->UpdateText(text);
        }
    }
}
