/*
 * Keeps the item stacks that lie on the ground and writes them into the profile. Create takes an
 * object from the pool, or builds a plain one when there is no template, and enters it in Items; a
 * tap, Destroy or a return to the pool takes it out again. Save writes that list, and Load
 * replaces it, holding back in unplaced whatever exceeds the limit.
 */
#include "tourists/clickers/ItemObject.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "presentation/switching/Materials.h"
#include "state/items/PlayerItems.h"
#include "state/player/PlayerData.h"
#include "world/map/Map.h"

FIELDS(ItemObject, IsSaved, Sprite)

static constexpr size_t mostPlacedByLoad = 500;

void ItemObject::InitSave() { PlayerData::SerializationSubscribe("iobj", nullptr, &Save, &Load); }

ItemObject* ItemObject::Create(const Item& item, Vector3 position) {
    ItemObject& object = Make(item, position);
    Items.push_back(&object);
    object.SetItem(item);
    return &object;
}

ItemObject& ItemObject::Make(const Item& item, Vector3 position) {
    if (!pool && (pool = Pool::Find(PoolName))) {
        const SceneObject* original = pool->FindTemplate("ItemObject");
        ClickerPrefab = original ? original->GetComponent<ItemObject>() : nullptr;
    }
    if (pool && ClickerPrefab) return *pool->Spawn(ClickerPrefab->GetObject(), position)->GetComponent<ItemObject>();

    SceneObject& plain = SceneObject::Create(item.Name());
    // Inactive until Reset has added the collider and the sprite, because OnEnable starts the
    // appearance, which switches that collider.
    plain.SetActive(false);
    plain.SetPosition(position);
    ItemObject& object = plain.AddComponent<ItemObject>();
    object.Reset();
    plain.SetActive(true);
    return object;
}

void ItemObject::Destroy(ItemObject* object) {
    if (!object) return;
    // An object from no pool is destroyed and not despawned, so leaving the list can't be left to
    // OnDespawned.
    std::erase(Items, object);
    object->Despawn();
}

void ItemObject::SetItem(Item value) {
    item = std::move(value);
    ApplyItem();
}

void ItemObject::ApplyItem() {
    if (Sprite) Sprite->SetSprite(item.Icon());
}

void ItemObject::OnTap() {
    PlayerItems* items = PlayerItems::Current();
    // This also turns away a second call while the object hops, as its item is null by then.
    if (!item.Data() || !items) return;
    // Without room the stack stays as it is, on the ground and in the list, and can be tapped
    // again later.
    if (!items->EnsureRoom({item})) return;

    // Off the ground first, or a save that the gain sets off would have it twice. Its picture stays for the hop.
    const Item taken = std::exchange(item, nullptr);
    std::erase(Items, this);
    OnCollected();
    items->AddItem(taken, &GetObject(), ProcessMethod::Reject);
}

void ItemObject::Reset() {
    Base::Reset();
    // The base class has just found or added the collider, so cldr is set here.
    cldr->size = {1, 1, 0.1f};
    Sprite = GetObject().GetComponentBelow<SpriteRenderer>(true);
    if (Sprite) return;
    Sprite = &GetObject().AddComponent<SpriteRenderer>();
    Sprite->SetSharedMaterial(Materials::Get(MaterialType::Sprite));
}

void ItemObject::OnObjectCreated() {
    Base::OnObjectCreated();
    if (!Sprite) Sprite = GetObject().GetComponentBelow<SpriteRenderer>(true);
    wokeSaved = IsSaved;
}

void ItemObject::OnDespawned() {
    Base::OnDespawned();
    std::erase(Items, this);
    SetItem(nullptr);
    IsSaved = wokeSaved;
}

JsonValue ItemObject::Save(Player&) {
    // The loop below reads through each entry, so those that have become null must go first.
    std::erase(Items, nullptr);
    if (Items.empty() && unplaced.empty()) return nullptr;
    JsonArray saved;
    for (const ItemObject* object : Items) {
        if (!object->item || !object->IsSaved) continue;
        const Vector3 place = object->GetObject().Position();
        saved.Add(JsonObject{{"i", object->item.Serialize()}, {"p", JsonObject{{"x", place.x}, {"z", place.z}}}});
    }
    // Entries held back by the load go in unchanged, after the placed ones. Of 520 saved stacks
    // 500 are placed and 20 wait; once 30 are picked up, the next save holds 490, and the load
    // after it places them all.
    for (const JsonValue& element : unplaced) saved.Add(element);
    return saved;
}

void ItemObject::Load(Player& player, const JsonValue& saved) {
    // Destroy erases from Items, so the old entries are moved out and walked in a list of their
    // own.
    const std::vector<Ref<ItemObject>> leaving = std::exchange(Items, {});
    for (ItemObject* object : leaving | std::views::reverse) Destroy(object);
    unplaced.clear();
    // The old stacks are cleared whoever is loaded, but new ones are placed just for the current
    // player.
    if (!Player::IsCurrent(&player)) return;

    for (const JsonValue& element : saved.AsArray()) {
        if (Items.size() >= mostPlacedByLoad) {
            unplaced.push_back(element);
            continue;
        }
        const Item stack(element["i"].AsObject());
        // A negative count in the profile becomes 0.
        stack.SetCount(std::max(stack.Count(), 0.0));
        auto coordinate = [&](std::string_view key) {
            return element["p"][key].Within(0.f, -Map::FarthestSaved, Map::FarthestSaved);
        };
        // The height isn't saved, so each stack comes back at y 0.
        Create(stack, {coordinate("x"), 0, coordinate("z")});
    }
}
