#pragma once

#include "state/items/Item.h"

namespace Engine {
class Sprite;
}

// A place of the room's picture, and the item that owns it. A later one lies above an earlier one.
struct RoomSlot {
    RoomSlot() = default;
    // Taken from the name of a picture: "item_variant", or "item_variant_p1" for an item of several parts. Their
    // slots are "item" and "item_p1"; a variant begins with a "v".
    explicit RoomSlot(std::string_view spriteName);
    bool operator==(const RoomSlot&) const = default;

    std::string part, item;
};

struct ItemPart {
    RECORD(ItemPart)
    std::string item, slot, image;
    Vector2 position, size;
};

// Data writes just the name for one whose pictures are named after it and lie where their item does.
struct ItemVariant {
    RECORD(ItemVariant)
    void ReadData(const JsonValue& json, DataReader& reader);
    const ItemPart* FindPart(std::string_view slot) const;

    std::string name;
    std::vector<ItemPart> parts;
    std::string icon;  // on the variant's button; its first part, unless another is named
};

struct RoomItem {
    RECORD(RoomItem)
    bool GotVariant(std::string_view variant) const { return FindVariant(variant); }
    const ItemVariant* FindVariant(std::string_view variant) const;

    std::string name;
    std::vector<Vector2> places;  // of its parts' middles, from the picture's lower left corner
    std::vector<ItemVariant> variants;
    Vector2 bubbleNode;  // of its step's button
    std::string appearEffect;
    Vector2 cameraNode{0.5f};  // the window goes there while a variant is chosen
};

// Puts a new variant into the item, or clears the item away.
struct BuildAction {
    RECORD(BuildAction)
    std::string item;
    bool buildMode = true;
};

enum class LockType : int32_t { price, video };
ENUM(LockType, price, video)

struct LockedStepVariant {
    RECORD(LockedStepVariant)
    std::string variant;
    LockType lockType = LockType::price;
    Item price;
};

struct BuildStep {
    RECORD(BuildStep)
    // Null when the variant has no lock.
    const LockedStepVariant* ItemVariantUnlock(std::string_view variant) const;

    BuildAction majorAction;  // here the player chooses the variant
    std::vector<BuildAction> minorActions;
    Ref<Sprite> icon;
    std::vector<std::string> prerequisites;  // items
    ItemList price;
    std::vector<LockedStepVariant> lockedVariants;
};

struct RoomReward {
    RECORD(RoomReward)
    int stepCount = 0;
    ItemList items;
};

// A room that can be decorated. Its name is also the key of its title, and the folder of art/ with its pictures.
// The look-ups give null, or nothing, for what isn't there.
struct RoomData {
    RECORD(RoomData)
    const RoomItem* GetItem(std::string_view item) const;
    const ItemVariant* GetItemVariant(std::string_view item, std::string_view variant) const;
    // The item's slots.
    std::vector<std::string> GetFullPartList(std::string_view item) const;
    // What a minor action builds: the first variant that isn't the default one.
    const std::string& GetMinorUpgrade(std::string_view item) const;

    // At that count of finished steps, and nearest to that fraction of the way.
    const ItemList* GetReward(int stepCount) const;
    const ItemList* GetReward(float stageValue) const;
    // Of all marks beyond that count; without duplicates each kind comes once, in new stacks.
    ItemList GetRemainingReward(int stepCount, bool skipDuplicates) const;

    void OnLoaded();

    std::string name;
    std::vector<RoomSlot> slots;  // those of the items' pictures, in the items' order
    std::vector<RoomItem> items;
    std::string defaultVariant;  // the old look, in which items begin
    int stepChoice = 2;          // the most steps offered at a time
    std::vector<BuildStep> buildOrder;
    std::vector<RoomReward> rewards;
};
