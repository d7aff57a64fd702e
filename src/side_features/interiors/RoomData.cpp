/*
 * Completes room data after loading and answers lookups in it. OnLoaded finds the pictures of
 * variants that list none, derives slots from the picture names, and fills in missing sizes and
 * icons. Pictures of different variants that share an item and part number get the same slot,
 * which lets one piece of the view serve them all. Most lookups return pointers into the room's
 * own lists, so these must not be changed while such pointers are in use.
 */
#include "side_features/interiors/RoomData.h"

#include "core/collections/ExList.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "state/items/PlayerItems.h"

FIELDS(ItemPart, item, slot, image, position, size)
FIELDS(ItemVariant, name, parts, icon)
FIELDS(RoomItem, name, places, variants, bubbleNode, appearEffect, cameraNode)
FIELDS(BuildAction, item, buildMode)
FIELDS(LockedStepVariant, variant, lockType, price)
FIELDS(BuildStep, majorAction, minorActions, icon, prerequisites, price, lockedVariants)
FIELDS(RoomReward, stepCount, items)
FIELDS(RoomData, name, items, defaultVariant, stepChoice, buildOrder, rewards)

template <class List> static auto FindNamed(const List& list, std::string_view name) -> decltype(list.data()) {
    // The first match wins where a name occurs twice.
    auto found = std::ranges::find(list, name, &std::ranges::range_value_t<List>::name);
    return found == list.end() ? nullptr : &*found;
}

static bool IsPart(std::string_view token) {
    // The longer prefix is tested first, as "part2" would otherwise leave "art2" after the "p" and
    // fail. "p3" and "part12" pass; "p" and "pot" don't.
    size_t letters = token.starts_with("part") ? 4 : token.starts_with('p') ? 1 : 0;
    return letters > 0 && token.size() > letters &&
           std::ranges::all_of(token.substr(letters), [](char digit) { return digit >= '0' && digit <= '9'; });
}

// Splits a name from its end. "old_sofa_v2_p1" first gives up "_p1" as suffix, then "_v2", which
// leaves the item "old_sofa" and the part "old_sofa_p1". Without a part number, item and part are
// the same.
RoomSlot::RoomSlot(std::string_view spriteName) {
    std::string_view rest = spriteName, suffix;
    auto lastToken = [&] { return rest.substr(rest.rfind('_') + 1); };  // all of it without a "_"
    // A rest without "_" is a single token, and its length plus one exceeds the rest. The minimum
    // keeps the unsigned subtraction from wrapping round and leaves an empty rest.
    auto dropToken = [&] { rest = rest.substr(0, rest.size() - std::min(rest.size(), lastToken().size() + 1)); };
    if (IsPart(lastToken())) {
        suffix = spriteName.substr(rest.size() - std::min(rest.size(), lastToken().size() + 1));
        dropToken();
    }
    // A name without a variant token is logged but still used: "sofa_p1" gives the item "sofa" and
    // the part "sofa_p1".
    if (lastToken().starts_with('v')) dropToken();
    else Log::Error(Format("Wrong name structure! {0}", spriteName));
    item = rest;
    part = item + std::string(suffix);
}

void ItemVariant::ReadData(const JsonValue& json, DataReader& reader) {
    // A variant may be written as its bare name; OnLoaded then looks for its parts and icon.
    if (json.IsText()) name = json.AsText();
    else reader.ReadMembers(StaticType(), this, json);
}

const ItemPart* ItemVariant::FindPart(std::string_view slot) const {
    auto found = std::ranges::find(parts, slot, &ItemPart::slot);
    return found == parts.end() ? nullptr : &*found;
}

const ItemVariant* RoomItem::FindVariant(std::string_view variant) const { return FindNamed(variants, variant); }

const LockedStepVariant* BuildStep::ItemVariantUnlock(std::string_view variant) const {
    auto found = std::ranges::find(lockedVariants, variant, &LockedStepVariant::variant);
    return found == lockedVariants.end() ? nullptr : &*found;
}

const RoomItem* RoomData::GetItem(std::string_view item) const { return FindNamed(items, item); }

const ItemVariant* RoomData::GetItemVariant(std::string_view item, std::string_view variant) const {
    // An empty variant stands for an item that shows nothing, so it isn't looked up.
    const RoomItem* found = variant.empty() ? nullptr : GetItem(item);
    return found ? found->FindVariant(variant) : nullptr;
}

std::vector<std::string> RoomData::GetFullPartList(std::string_view item) const {
    std::vector<std::string> parts;
    for (const RoomSlot& slot : slots)
        if (slot.item == item) parts.push_back(slot.part);
    return parts;
}

// The first variant in data order that isn't the default. An unknown item, or one with nothing
// else, yields the default variant.
const std::string& RoomData::GetMinorUpgrade(std::string_view item) const {
    if (const RoomItem* found = GetItem(item))
        for (const ItemVariant& variant : found->variants)
            if (variant.name != defaultVariant) return variant.name;
    return defaultVariant;
}

const ItemList* RoomData::GetReward(int stepCount) const {
    // Needs the exact count; a step between two rewards gives null.
    auto found = std::ranges::find(rewards, stepCount, &RoomReward::stepCount);
    return found == rewards.end() ? nullptr : &found->items;
}

// The first one near enough would be a neighbour's in a long room.
const ItemList* RoomData::GetReward(float stageValue) const {
    const ItemList* nearest = nullptr;
    float least = 0.1f;
    for (const RoomReward& reward : rewards) {
        // Rewards are compared as fractions of the build order. One at step 3 of 12 stands at
        // 0.25, so 0.28 can find it, while 0.4 is too far off, as the distance must stay below
        // 0.1.
        float distance = std::abs(float(reward.stepCount) / float(buildOrder.size()) - stageValue);
        if (distance < least) least = distance, nearest = &reward.items;
    }
    return nearest;
}

ItemList RoomData::GetRemainingReward(int stepCount, bool skipDuplicates) const {
    ItemList remaining;
    for (const RoomReward& reward : rewards) {
        // A reward at the given count is taken as already had: with rewards at 4, 8 and 12, a
        // count of 4 leaves those at 8 and 12.
        if (reward.stepCount <= stepCount) continue;
        if (skipDuplicates) PlayerItems::AddItemsToListWithoutDuplicates(reward.items, remaining);
        else remaining.insert(remaining.end(), reward.items.begin(), reward.items.end());
    }
    return remaining;
}

// The pictures of a variant that data only names: "item_variant", or "item_variant_p1" and so on.
static std::vector<ItemPart> FindParts(const RoomItem& item, const ItemVariant& variant) {
    std::vector<ItemPart> parts;
    auto add = [&](const std::string& image) {
        if (!Sprite::Find(image)) return false;
        // The number of parts found so far picks the place, so the first picture takes the first
        // place.
        parts.push_back({.image = image, .position = ExList::GetClamped(item.places, std::ssize(parts))});
        return true;
    };
    const std::string whole = item.name + "_" + variant.name;
    // Numbered pictures are tried only if there is no whole one. Each success raises the count and
    // with it the next number, and the first gap ends the search: with p1, p2 and p4, only p1 and
    // p2 are found.
    if (!add(whole))
        while (add(Format("{0}_p{1}", whole, parts.size() + 1))) {
        }
    return parts;
}

void RoomData::OnLoaded() {
    // Cleared so that loading again doesn't add to the slots of the time before.
    slots.clear();
    for (RoomItem& item : items) {
        for (ItemVariant& variant : item.variants) {
            // Parts listed in the data take precedence over a search by name.
            if (variant.parts.empty()) variant.parts = FindParts(item, variant);
            for (ItemPart& part : variant.parts) {
                const RoomSlot slot(part.image);
                // The order in which slots first turn up here is the order in which the view pairs
                // its pieces with them.
                ExList::AddOnce(slots, slot);
                part.item = slot.item;
                part.slot = slot.part;
                // Only a part without a size takes that of its picture.
                if (const Sprite* picture = part.size == Vector2() ? Sprite::Find(part.image) : nullptr)
                    part.size = picture->PixelSize();
            }
            // Comes after the search for parts, since the first part's picture serves as the icon.
            if (variant.icon.empty() && !variant.parts.empty()) variant.icon = variant.parts[0].image;
        }
    }
}
