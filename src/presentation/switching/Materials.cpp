/*
 * Finds a material's counterpart in another mode by searching the swap lists of one table. That
 * table is the instance that woke last, or else one fetched on first use. Calls without a key
 * search anew each time. Calls with a key copy the list they found into a static map, read from
 * that copy until the key goes back to normal, and then drop it.
 */
#include "presentation/switching/Materials.h"

#include "engine/draw/Material.h"
#include "engine/object/Assets.h"
#include "engine/object/Fields.h"
#include "engine/system/Log.h"

FIELDS(Materials::SwapList, Materials)
FIELDS(Materials, list, swaps)

static constexpr size_t ModeCount = size_t(SpriteMode::Grayscale) + 1;

Material* Materials::SwapList::In(SpriteMode mode) const {
    return size_t(mode) < Materials.size() ? Materials[size_t(mode)].Get() : nullptr;
}

void Materials::OnLoaded() {
    for (SwapList& swap : swaps) {
        // Cuts or pads each list to one slot per mode; the loop below then fills the gaps, so a
        // lookup in a loaded list doesn't yield null for lack of data.
        swap.Materials.resize(ModeCount);
        for (Ref<Material>& material : swap.Materials)
            if (!material) material = &Material::Default();
    }
}

const Materials* Materials::Table() {
    if (!instance) instance = Assets::Find<Materials>("services/Materials");
    return instance;
}

std::span<const Materials::SwapList> Materials::Swaps() {
    // Table() has to run first, because it is what fills the instance read after it.
    return Table() ? instance->swaps : std::span<const SwapList>();
}

const Materials::SwapList* Materials::FindList(const Material* material, SpriteMode mode) {
    for (const SwapList& swap : Swaps())
        if (swap.In(mode) == material) return &swap;
    return nullptr;
}

Material* Materials::Get(MaterialType type) {
    const Materials* table = Table();
    return table && size_t(type) < table->list.size() ? table->list[size_t(type)].Get() : nullptr;
}

Material* Materials::Swap(Material* current, SpriteMode mode) {
    for (const SwapList& swap : Swaps())
        if (std::ranges::count(swap.Materials, current, &Ref<Material>::Get)) return swap.In(mode);
    return current;
}

Material* Materials::Swap(Material* current, SpriteMode currentMode, SpriteMode targetMode) {
    const SwapList* swap = FindList(current, currentMode);
    return swap ? swap->In(targetMode) : current;
}

Material* Materials::Swap(const Object& key, Material* current, SpriteMode mode) {
    return Swap(key, current, SpriteMode::Normal, mode);
}

Material* Materials::Swap(const Object& key, Material* current, SpriteMode currentMode, SpriteMode targetMode) {
    // Once the key has an entry, current and currentMode are no longer looked at: the remembered
    // list alone decides.
    auto used = currentModes.find(key.Id());
    if (used == currentModes.end()) {
        const SwapList* swap = FindList(current, currentMode);
        if (!swap) {
            Log::Error(Format("Unable to locate swap data for {0} as mode {1}", current ? current->LogName() : "none",
                              currentMode),
                       &key);
            return current;
        }
        // An object destroyed while swapped never returns to normal, so its entry would stay for
        // good. Such entries are dropped here, before a new one is added.
        std::erase_if(currentModes, [](const auto& entry) { return !Ref<Object>::FromId(entry.first); });
        used = currentModes.emplace(key.Id(), *swap).first;
    }
    // Must be read before the erase, which destroys the list that the iterator points to.
    Material* swapped = used->second.In(targetMode);
    if (targetMode == SpriteMode::Normal) currentModes.erase(used);
    return swapped;
}
