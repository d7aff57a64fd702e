/*
 * Turns changes of the player's items into effects. OnItemUpdate settles the display type and
 * passes the change to the static PlayParticleEffect overloads, which take the first fitting rule
 * from the shared instance, find both ends and the indicator, bring on the rule's prefab and play
 * it. OnWake sizes the table of indicators and OnStart fills it, so routes are complete only after
 * both. An animation is put away through DespawnParticleEffect, which follows its rule's pooling
 * mode.
 */
#include "presentation/drops/DropAnimator.h"

#include "camera/GameCamera.h"
#include "engine/object/Fields.h"
#include "engine/scene/Pool.h"
#include "presentation/drops/IDropAnimation.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "ui/counters/StorageIndicator.h"
#include "ui/drops/ItemDropInterface.h"
#include "ui/lists/GUIList.h"
#include "ui/spaces/GUISpaces.h"

FIELDS(DropAnimator::Settings, Name, Prefab, Pooling, From, To, Mode, Types, Items, CountRange)
FIELDS(DropAnimator::IndicatorLink, Item, Indicator)
FIELDS(DropAnimator, Links, StorageIndicatorList, DefaultIndicator, poolName, rules)

namespace {

constexpr double LeastShownChange = 0.01;

// Settles how a gain is shown. Normal gives way to the category's own effect; if that is Normal
// too, a unique item is shown only when isFirst is set. A popup for an item that isn't unique
// falls back to Normal while clicks are restricted.
DisplayType TypeOfGain(const ItemCategorySettings& category, DisplayType type, bool isFirst) {
    if (type == DisplayType::Normal) type = category.DropEffect;
    if (type == DisplayType::Normal && category.IsUnique && !isFirst) return DisplayType::DoNotShow;
    const bool popupAllowed = category.IsUnique || !GameCamera::IsRestricted(GameCamera::Restrictions::Clicks);
    return type == DisplayType::Popup && !popupAllowed ? DisplayType::Normal : type;
}

}

// Rules

void DropAnimator::TypeMask::ReadData(const JsonValue& json, DataReader& reader) {
    std::vector<DisplayType> types;
    Codec<std::vector<DisplayType>>::Read(types, json, reader);
    bits = 0;
    // Each type sets the bit of its number, so types 0 and 2 give 1 | 4 = 5. An empty list leaves
    // 0, which accepts no type, unlike the default of -1.
    for (DisplayType type : types) bits |= 1 << int(type);
}

// A count of 0 passes as a gain. The range is held against the size alone, so with a mode of Both,
// 5 to 10 accepts 7 and -7 alike.
bool DropAnimator::Settings::IsCountValid(double count) const {
    if (!HasAny(Mode, count >= 0 ? ModifyMode::Add : ModifyMode::Remove)) return false;
    return !GotCountCondition() || (CountRange.Left <= std::abs(count) && std::abs(count) <= CountRange.Right);
}

// An empty list accepts any item, while null entries in a filled one match nothing.
bool DropAnimator::Settings::IsItemValid(int id) const {
    return !GotItemCondition() || std::ranges::any_of(Items, [&](ItemData* kind) { return kind && kind->id == id; });
}

SceneObject* DropAnimator::Settings::GetTarget(SpawnPosition position, SceneObject* source,
                                               const ResourceIndicator* indicator) {
    if (position == SpawnPosition::Target) return source;
    // Null comes out for Cursor, and also for Indicator when the item has none.
    return position == SpawnPosition::Indicator && indicator ? &indicator->Target() : nullptr;
}

std::pair<SceneObject*, SceneObject*> DropAnimator::Settings::GetTargets(SceneObject* source,
                                                                         const ResourceIndicator* indicator) const {
    return {GetTarget(From, source, indicator), GetTarget(To, source, indicator)};
}

const DropAnimator::Settings* DropAnimator::GetRule(int id, double count, DisplayType type) const {
    // The order of the rules decides, so a broad rule hides the narrower ones behind it.
    for (const Settings* rule : rules)
        if (rule && rule->IsCountValid(count) && rule->IsTypeValid(type) && rule->IsItemValid(id)) return rule;
    return nullptr;
}

// Indicators

int DropAnimator::IndicatorLink::ItemID() const { return Item ? Item->id : ::Item::NoKind; }

void DropAnimator::OnWake() {
    instance = this;
    // Ids index the table directly, so MaxID itself needs a slot too.
    storageIndicators.resize(ItemDatabase::Instance().MaxID() + 1);
    Player::OnAfterLoaded.AddOnce<&DropAnimator::RefreshIndicators>(this);
    if (PlayerItems* items = PlayerItems::Current())
        items->ItemUpdatedEventEnd.AddOnce<&DropAnimator::OnItemUpdate>(this);
}

void DropAnimator::OnStart() {
    if (StorageIndicatorList && PlayerItems::Current()) {
        StorageIndicatorList->Clear();
        for (int place = 0; const ItemStorage* storage : PlayerItems::Current()->Storages()) {
            auto* indicator = StorageIndicatorList->GetItem<StorageIndicator>(place++);
            indicator->Init(storage->StorageName());
            for (int id : storage->FilteredItems()) Route(id, indicator);
        }
    }
    // Goes backwards so that an item's first link is written last and wins. Links also replace the
    // storage indicators set above.
    for (size_t i = Links.size(); i-- > 0;) Route(Links[i].ItemID(), Links[i].Indicator);
    // Comes after all routing, so the default takes only the slots that are still empty.
    for (Ref<ResourceIndicator>& indicator : storageIndicators)
        if (!indicator) indicator = DefaultIndicator;
}

void DropAnimator::Route(int id, ResourceIndicator* indicator) {
    // The cast turns a negative id into a huge number, so one comparison guards both ends.
    if (size_t(id) < storageIndicators.size()) storageIndicators[id] = indicator;
}

ResourceIndicator* DropAnimator::GetIndicator(int id) const {
    ResourceIndicator* indicator = size_t(id) < storageIndicators.size() ? storageIndicators[id].Get() : nullptr;
    // Raised even when the table has nothing, so a subscriber can supply an indicator as well as
    // replace one.
    OverrideIndicator(id, indicator);
    return indicator;
}

void DropAnimator::RefreshIndicators(Player& player, bool) {
    // The load event is shared by all players, and the counts below are the current one's.
    if (!Player::IsCurrent(&player)) return;
    for (const IndicatorLink& link : Links)
        if (link.Indicator) link.Indicator->Init(PlayerItems::Current()->ItemCount(link.ItemID()));
    if (DefaultIndicator) DefaultIndicator->Init(0);
}

// Playing

void DropAnimator::OnItemUpdate(int id, double count, SceneObject* source, DisplayType type, bool isFirst) {
    // A change of 0.01 or less either way ends here, before any rule or indicator sees it.
    if (type == DisplayType::Hidden || std::abs(count) <= LeastShownChange) return;
    // Only gains are retyped; a loss keeps the type it came with.
    if (ItemData* kind = ItemDatabase::Instance()[id]; kind && count >= 0) {
        type = TypeOfGain(kind->Settings(), type, isFirst);
        if (ItemDropInterface* window = ItemDropInterface::Instance(); window && type == DisplayType::Popup)
            window->Show(*kind, true);
    }
    // A popup goes on to the rules as well, beside the window.
    PlayParticleEffect(id, count, source, type);

    const double held = PlayerItems::Current()->ItemCount(id);
    bool isFurther = false;
    // The first match finds isFurther false and is passed over. With links for items 4, 7 and 4, a
    // change of item 4 sets only the third.
    for (const IndicatorLink& link : Links)
        if (link.ItemID() == id && std::exchange(isFurther, true) && link.Indicator)
            link.Indicator->SetValue(held, true);
}

IDropAnimation* DropAnimator::PlayParticleEffect(int id, double count, SceneObject* source, DisplayType type) {
    const Settings* rule = instance ? instance->GetRule(id, count, type) : nullptr;
    if (!rule) return nullptr;
    ResourceIndicator* indicator = instance->GetIndicator(id);
    auto [from, to] = rule->GetTargets(source, indicator);
    return PlayParticleEffect(*rule, id, count, type, from, to, indicator);
}

// The caller's two ends stand in for the rule's From and To; the rule still chooses the prefab and
// its pooling.
IDropAnimation* DropAnimator::PlayParticleEffect(int id, double count, SceneObject* from, SceneObject* to,
                                                 DisplayType type) {
    const Settings* rule = instance ? instance->GetRule(id, count, type) : nullptr;
    return rule ? PlayParticleEffect(*rule, id, count, type, from, to, instance->GetIndicator(id)) : nullptr;
}

IDropAnimation* DropAnimator::PlayParticleEffect(const Settings& rule, int id, double count, DisplayType type,
                                                 SceneObject* from, SceneObject* to, ResourceIndicator* indicator) {
    // Asked of the template: a copy that can't play would never be put away.
    if (!instance || !rule.Prefab || !rule.Prefab->GetComponent<IDropAnimation>()) return nullptr;
    SceneObject* object = instance->BringOn(rule, from);
    if (!object) return nullptr;
    auto* animation = object->GetComponent<IDropAnimation>();
    // Must come before Play: an animation may give up and despawn inside Play, and despawning does
    // nothing without settings.
    animation->SetSettings(&rule);
    animation->Play(ItemDatabase::Instance()[id], count, type, from, to, indicator);
    return animation;
}

SceneObject* DropAnimator::BringOn(const Settings& rule, const SceneObject* from) const {
    SceneObject& prefab = *rule.Prefab;
    // The template itself plays, where it stands, and DespawnParticleEffect therefore leaves it
    // alone.
    if (rule.Pooling == PoolingMode::DoNotInstantiate) return &prefab;
    const Vector3 position = GUISpaces::PositionConvert(from, GUISpaces::GetSpace(&prefab));
    if (rule.Pooling == PoolingMode::NotPooled) return &Instantiate(prefab, position, prefab.Rotation());
    return Pool::Get(poolName).Spawn(prefab, position, prefab.Rotation());
}

void DropAnimator::DespawnParticleEffect(IDropAnimation* animation) {
    const Settings* rule = animation ? animation->Settings() : nullptr;
    if (!rule) return;
    SceneObject& object = animation->GameObject();
    if (rule->Pooling == PoolingMode::NotPooled) Destroy(&object);
    else if (Pool* pool = Pool::Of(object); pool && rule->Pooling == PoolingMode::Pooled) pool->Despawn(&object);
}

// Listens to an indicator for one animation, and goes when that has ended there.
class DropAnimator::StepWatcher : public Object {
public:
    void OnStep(const Object& key) {
        // One indicator serves many animations, and the id picks out the watched one.
        if (key.Id() == animation) onHit();
    }

    void OnFinish(const Object& key) {
        if (key.Id() != animation) return;
        // Copied first, because the erasure gives up the ownership of this watcher and its members
        // can't be used after it.
        const Callback<> last = onFinalHit;
        if (instance) std::erase_if(instance->watchers, [this](Object* watcher) { return watcher == this; });
        last();
    }

    uint64_t animation = 0;
    Callback<> onHit, onFinalHit;
};

void DropAnimator::PlayParticleEffect(int id, double count, SceneObject* from, SceneObject* to, Callback<> onHit,
                                      Callback<> onFinalHit, bool alternativeParticles) {
    const DisplayType type = alternativeParticles ? DisplayType::Fountain : DisplayType::Normal;
    // A null animation casts to null, so a key that is set also proves that instance was there to
    // play it.
    auto* key = dynamic_cast<Object*>(PlayParticleEffect(id, count, from, to, type));
    ResourceIndicator* indicator = key ? instance->GetIndicator(id) : nullptr;
    if (!indicator || (!onHit && !onFinalHit)) return;

    Owned<StepWatcher> watcher = Make<StepWatcher>();
    watcher->animation = key->Id();
    watcher->onHit = std::move(onHit);
    watcher->onFinalHit = std::move(onFinalHit);
    indicator->OnAnimationStep.Add<&StepWatcher::OnStep>(watcher.Get());
    indicator->OnAnimationFinish.Add<&StepWatcher::OnFinish>(watcher.Get());
    // Hands the ownership to the instance; otherwise the watcher would end with this function,
    // before it heard a step.
    instance->watchers.push_back(std::move(watcher));
}
