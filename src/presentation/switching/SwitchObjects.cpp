/*
 * Shows or hides a list of objects, and gathers those of all entries into a single default entry.
 */
#include "presentation/switching/SwitchObjects.h"

#include "engine/object/Fields.h"

FIELDS(SwitchObjects, Objects)

void SwitchObjects::Apply(const Component&, bool isDefault) {
    // The test comes before the decrement takes effect, so the unsigned index ends at 0 and an
    // empty list is fine.
    for (size_t i = Objects.size(); i-- > 0;)
        if (Objects[i]) Objects[i]->SetActive(!isDefault);
}

SwitchData::List SwitchObjects::GetDefaults(std::span<const SwitchData* const> allData) const {
    Owned<SwitchObjects> all = Make<SwitchObjects>();
    for (const SwitchData* data : allData)
        for (Ref<SceneObject> object : static_cast<const SwitchObjects*>(data)->Objects)
            if (object && std::ranges::count(all->Objects, object) == 0) all->Objects.push_back(object);
    List defaults;
    defaults.emplace_back(std::move(all));
    return defaults;
}
