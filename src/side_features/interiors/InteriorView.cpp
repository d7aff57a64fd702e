/*
 * Builds a room's picture over several frames and draws items into it. LoadRoom starts a coroutine
 * that makes the lacking pieces, then draws the room and raises OnRoomLoaded. The loading flag and
 * the pending request are shared by all views, so a request during a load is parked, and the
 * running load gives way to it. Pieces and room slots are paired by index alone.
 */
#include "side_features/interiors/InteriorView.h"

#include "core/time/Delay.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "presentation/effects/EffectsImplementation.h"
#include "side_features/interiors/InteriorController.h"
#include "side_features/interiors/InteriorViewSlot.h"
#include "ui/bars/UIValueSlider.h"

FIELDS(InteriorView, root, slotTemplate, loadSlider)

static constexpr int SlotsPerFrame = 5;
static constexpr float EffectSeconds = 2;

void InteriorView::LoadRoom(const RoomData& room) {
    // Each further request overwrites the parked one, so only the last survives. The name in
    // pendingRoom is what the running load tests in order to break off.
    if (isLoading) {
        pendingRoom = room.name;
        onAtlasRelease = {this, [this, next = &room] { LoadRoom(*next); }};
        return;
    }
    pendingRoom.clear();
    onAtlasRelease = {};
    Delay::Coroutine(Load(this, &room));
}

// The view may go at any time, with its window or its scene.
Routine InteriorView::Load(Ref<InteriorView> view, const RoomData* room) {
    {
        // This inner block has to end, and so reset the flag, before the parked callback below
        // runs. LoadRoom would otherwise still find isLoading set and park the same request again.
        isLoading = true;
        Finally release([] { isLoading = false; });
        for (InteriorViewSlot* part : view->parts) part->DisablePart();
        co_await NextFrame();
        co_await MakeSlots(view, room);
    }
    // A load that was overtaken neither draws its room nor raises OnRoomLoaded.
    if (!pendingRoom.empty()) {
        pendingRoom.clear();
        // Emptied before the call, because LoadRoom assigns this very member and would replace the
        // callback while it runs.
        std::exchange(onAtlasRelease, {})();
    } else if (view) {
        view->DrawRoom(*room);
        view->OnRoomLoaded(*room);
    }
}

Routine InteriorView::MakeSlots(Ref<InteriorView> view, const RoomData* room) {
    // The view is tested on every pass, since it may have gone during the wait for a frame.
    for (size_t i = 0, made = 0; view && i < room->slots.size(); ++i) {
        const bool isNew = i >= view->parts.size();
        if (isNew) view->AddSlot();
        view->parts[i]->GetObject().SetName(room->slots[i].part);
        // Only new pieces count towards the pause. With 8 pieces present and 20 slots, it pauses
        // after slots 13 and 18; a room that needs no new piece is done without a pause.
        if (!isNew || ++made % SlotsPerFrame != 0) continue;
        if (!pendingRoom.empty()) break;
        view->ShowProgress(i + 1, room->slots.size());
        view->DrawRoom(*room);
        co_await NextFrame();
    }
    if (view && view->loadSlider) view->loadSlider->GetObject().SetActive(false);
}

void InteriorView::AddSlot() {
    auto& slot = *Instantiate(*slotTemplate).GetComponent<InteriorViewSlot>();
    slot.Init(*root);
    parts.push_back(&slot);
}

void InteriorView::ShowProgress(size_t made, size_t count) {
    if (!loadSlider) return;
    loadSlider->GetObject().SetActive(true);
    loadSlider->Set(double(made), double(count), true);
}

void InteriorView::DrawRoom(const RoomData& room) {
    const InteriorController::ItemState& state = InteriorController::Current()->GetRoomState(room.name);
    for (const auto& [item, variant] : state) SetItem(room, item, variant);
    // With no saved state at all, every item shows the room's default variant.
    if (!state.empty()) return;
    for (const RoomItem& item : room.items) SetItem(room, item.name, room.defaultVariant);
}

static const SlotEffects::AppearEffect* FindAppearEffect(const RoomData& room, std::string_view itemName) {
    const RoomItem* item = room.GetItem(itemName);
    // Null, here or for a name that isn't in the list, leaves the preview with the common build
    // effect.
    if (!item || item->appearEffect.empty()) return nullptr;
    const auto& effects = InteriorData::appearEffects();
    auto found = std::ranges::find(effects, item->appearEffect, &SlotEffects::AppearEffect::name);
    return found == effects.end() ? nullptr : &*found;
}

void InteriorView::SetItem(const RoomData& room, std::string_view item, std::string_view variant, bool preview) {
    auto mode = ItemDisplayMode::normal;
    const SlotEffects::AppearEffect* appearEffect = nullptr;
    if (preview && variant == room.defaultVariant) mode = ItemDisplayMode::cleanPreview;
    else if (preview) mode = ItemDisplayMode::buildPreview, appearEffect = FindAppearEffect(room, item);

    // Null for an empty or unknown variant, in which case all slots of the item are hidden below.
    const ItemVariant* shown = room.GetItemVariant(item, variant);
    // There can be fewer pieces than slots while a load is under way, and more after a larger room
    // was shown.
    for (size_t i = 0; i < std::min(parts.size(), room.slots.size()); ++i) {
        if (room.slots[i].item != item) continue;
        const ItemPart* part = shown ? shown->FindPart(room.slots[i].part) : nullptr;
        if (part) parts[i]->SetPart(Sprite::Find(part->image), *part, mode, appearEffect);
        else parts[i]->DisablePart();
    }
}

void InteriorView::PlayEffect(const RoomData& room, std::string_view item, std::string_view variant,
                              std::string_view effectName) {
    const ItemVariant* shown = room.GetItemVariant(item, variant.empty() ? room.defaultVariant : variant);
    for (size_t i = 0; shown && i < std::min(parts.size(), room.slots.size()); ++i) {
        if (room.slots[i].item != item || !shown->FindPart(room.slots[i].part)) continue;
        const Vector3 position = parts[i]->GetObject().Position();
        // The first effect that can't be spawned ends the loop, and the remaining pieces get none.
        if (!EffectsImplementation::SpawnEffect(position, effectName, EffectSeconds)) return;
    }
}
