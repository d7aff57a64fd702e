#pragma once

#include "state/items/Item.h"
#include "tourists/clickers/ClickerObjectBase.h"
#include "world/map/IClickable.h"

class Player;
namespace Engine {
class SpriteRenderer;
}

// An item stack that lies on the ground, and in the profile, until a tap finds room for it. It belongs to no group.
class ItemObject : public ClickerObjectBase, public IClickable {
    OBJECT(ItemObject, ClickerObjectBase)
public:
    // Those that are still to be picked up, the oldest first.
    static inline std::vector<Ref<ItemObject>> Items;

    static void InitSave();
    // It holds that very stack. Keep it as a Spawned: it comes from a pool.
    static ItemObject* Create(const Item& item, Vector3 position);
    // At once, and pays nothing.
    static void Destroy(ItemObject* object);

    bool IsSaved = true;
    Ref<SpriteRenderer> Sprite;  // else the first at or below its object; a caller may put another picture in it

    // None once it is picked up.
    const Item& GetItem() const { return item; }
    void SetItem(Item value);
    void ApplyItem();

    void OnTap() override;
    void Reset() override;
    void OnEnable() override { OnInit(); }
    void OnDespawned() override;

protected:
    void OnObjectCreated() override;

private:
    static ItemObject& Make(const Item& item, Vector3 position);
    static JsonValue Save(Player&);
    static void Load(Player& player, const JsonValue& saved);

    // Looked up once for each scene.
    static inline Ref<Pool> pool;
    static inline Ref<ItemObject> ClickerPrefab;
    // What a profile holds beyond the most that are placed. It is written back, and comes to light with later loads.
    static inline std::vector<JsonValue> unplaced;

    Item item;
    bool wokeSaved = true;
};
