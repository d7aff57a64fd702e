/*
 * Lends out copies of templates and takes them back. Each template has a stock of idle copies;
 * Spawn takes one from there or makes a new one, and Despawn hides it and returns it. A Pooled
 * component on the copy remembers its pool, its template and whether it is out. Each spawn also
 * gets a fresh lease object, which tells one use of a copy from the next. All pools that have
 * woken are listed together, so that Find can look them up by name.
 */
#include "engine/scene/Pool.h"

#include "engine/object/Fields.h"
#include "engine/scene/Templates.h"
#include "engine/system/Log.h"

namespace Engine {

FIELDS(Pool::Stock, original, preload)
FIELDS(Pool, stocks)

// Marks a pool's copy. Nothing of it is authored, so a copy of the copy belongs to no pool.
class Pooled : public Component {
    OBJECT(Pooled, Component)
public:
    Ref<Pool> pool;
    Ref<SceneObject> original;
    Owned<Object> lease;
    bool isOut = false;
};
FIELDS(Pooled)

static std::vector<Ref<Pool>> pools;

template <class Function> static void TellSpawnables(SceneObject& object, Function tell) {
    for (ISpawnable* spawnable : object.GetComponentsBelow<ISpawnable>(true))
        if (auto* component = dynamic_cast<Component*>(spawnable); !component->IsDestroyed())
            Guarded(component, [&] { tell(*spawnable); });
}

// What a handle to a spawned object depends on: the lease for a pool's copy, which is null while
// it is idle, and the object itself for anything else.
Object* SpawnLease(SceneObject& object) {
    Pooled* mark = object.GetComponent<Pooled>();
    return mark && mark->pool ? mark->lease.Get() : &object;
}

Pool* Pool::Find(std::string_view name) {
    for (Pool* pool : pools)
        if (pool && pool->GetObject().Name() == name) return pool;
    return nullptr;
}

Pool& Pool::Get(std::string_view name) {
    Pool* pool = Find(name);
    return pool ? *pool : SceneObject::Create(name).AddComponent<Pool>();
}

Pool* Pool::Of(const SceneObject& object) {
    Pooled* mark = object.GetComponent<Pooled>();
    return mark && mark->isOut ? mark->pool.Get() : nullptr;
}

void Pool::OnWake() {
    std::erase(pools, nullptr);
    pools.push_back(this);
    for (size_t i = 0; i < stocks.size(); ++i)
        if (stocks[i].original) Add(*stocks[i].original, stocks[i].preload);
}

void Pool::Add(const SceneObject& original, int preload) {
    // The preload counts copies that lie idle, not copies made: with two idle, a preload of 5
    // makes three more.
    Stock& stock = StockOf(original);
    while (std::ssize(stock.idle) < preload) stock.idle.push_back(&MakeCopy(original));
}

const SceneObject* Pool::FindTemplate(std::string_view name) const {
    for (const Stock& stock : stocks)
        if (stock.original && stock.original->Name() == name) return stock.original;
    SceneObject* own = Templates::Find(Format("{0}/{1}", GetObject().Name(), name));
    return own ? own : Templates::Find(name);
}

Spawned<> Pool::Spawn(std::string_view name, Vector3 position, Quaternion rotation, SceneObject* parent) {
    if (const SceneObject* original = FindTemplate(name)) return Spawn(*original, position, rotation, parent);
    Log::Error(Format("The pool has no template \"{0}\"", name), this);
    return {};
}

Spawned<> Pool::Spawn(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent) {
    SceneObject& object = TakeIdle(original);
    Pooled& mark = *object.GetComponent<Pooled>();
    mark.isOut = true;
    // A new one each time, so that handles from an earlier spawn don't come to life again with the
    // same copy.
    mark.lease = Make<Object>();
    Spawned<> spawned = &object;

    object.SetParent(parent ? parent : &GetObject(), Keep::Local);
    object.SetLocalScale(original.LocalScale());
    // The parent is set first, because world position and rotation are converted through it.
    // Showing comes last, so that OnEnable finds the object in place.
    object.SetPosition(position);
    object.SetRotation(rotation);
    object.SetActive(true);
    // Hooks that ran as it was shown may already have sent it back or destroyed it.
    if (spawned) TellSpawnables(object, [&](ISpawnable& spawnable) { spawnable.OnSpawned(*this); });
    return spawned;
}

void Pool::Despawn(SceneObject* object) {
    if (!object || Of(*object) != this) return;
    Pooled& mark = *object->GetComponent<Pooled>();
    // Cleared before anyone is told, so that an OnDespawned that calls Despawn again changes
    // nothing.
    mark.isOut = false;
    TellSpawnables(*object, [](ISpawnable& spawnable) { spawnable.OnDespawned(); });
    mark.lease = nullptr;
    object->SetActive(false);
    // Without the pool or the template nobody could use the copy again.
    if (IsDestroyed() || !mark.original) return Destroy(object);
    object->SetParent(&GetObject());
    StockOf(*mark.original).idle.push_back(object);
}

void Pool::Despawn(SceneObject* object, float seconds) {
    if (object) StartRoutine(DespawnLater(object, seconds));
}

Routine Pool::DespawnLater(Spawned<> object, float seconds) {
    co_await Seconds(seconds);
    // The parameter stands for one spawn. If that has ended during the wait, null is passed here
    // and nothing happens, even when the same copy is out again.
    Despawn(object);
}

Pool::Stock& Pool::StockOf(const SceneObject& original) {
    for (Stock& stock : stocks)
        if (stock.original == &original) return stock;
    // Adding a stock may move the others in memory, so a reference from an earlier call holds only
    // until a new template comes in.
    return stocks.emplace_back(Stock{.original = &original});
}

SceneObject& Pool::MakeCopy(const SceneObject& original) {
    SceneObject& copy = InstantiateInactive(original, &GetObject());
    Pooled& mark = copy.GetOrAddComponent<Pooled>();
    mark.pool = this;
    mark.original = &original;
    return copy;
}

SceneObject& Pool::TakeIdle(const SceneObject& original) {
    auto& idle = StockOf(original).idle;
    // Idle copies may have been destroyed from elsewhere, for instance along with their parent.
    std::erase(idle, nullptr);
    if (idle.empty()) return MakeCopy(original);
    SceneObject& object = *idle.back();
    idle.pop_back();
    return object;
}

}
