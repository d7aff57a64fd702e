/*
 * Puts a whole instantiated template in place for each crop. SelectAnimator finds the link for the
 * item, destroys the former object at once and leaves the making of the new one to a delayed
 * FinishLoad. Until then onLoaded holds the callback, and by being set it also tells that a load
 * is pending.
 */
#include "entities/producers/EntityFarmViewPrefab.h"

#include "core/collections/ExList.h"
#include "core/platform/GCF.h"
#include "core/time/Delay.h"
#include "economy/production/EntityProduction.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/scene/Templates.h"
#include "engine/system/Log.h"
#include "state/items/ItemData.h"

FIELDS(EntityFarmViewPrefab, PrefabParent, PrefabLinks)
FIELDS(EntityFarmViewPrefab::PrefabLink, AssetRef, ItemList)

int EntityFarmViewPrefab::FindLink(const ItemData* item) const {
    auto showsIt = [&](const PrefabLink& link) { return ExList::Contains(link.ItemList, Ref<ItemData>(item)); };
    // No item gives NoLink, the same as an item that no link lists.
    return item ? ExList::IndexOf(PrefabLinks, showsIt) : NoLink;
}

void EntityFarmViewPrefab::SelectAnimator(const EntityProduction* production, Callback<> onSelect) {
    int link = FindLink(production ? production->AsItem() : nullptr);
    // The same link with nothing pending needs no new object. While a load is pending, even the
    // same link goes on below, so that onLoaded takes the newest callback.
    if (link == activeLink && !onLoaded) return onSelect();

    activeLink = link;
    DestroyNow(activePrefab);
    // When a shown crop gives way to one without a link, the callback is dropped, for no animator
    // will come.
    onLoaded = link == NoLink ? nullptr : onSelect;
    if (link == NoLink) GCF::Collect();
    else Delay::Call({this, [this] { FinishLoad(); }});
}

// Whichever call comes first serves the latest selection; the others find nothing to do.
void EntityFarmViewPrefab::FinishLoad() {
    Callback<> onSelect = std::exchange(onLoaded, nullptr);
    if (!onSelect) return;
    const std::string& name = PrefabLinks[size_t(activeLink)].AssetRef;
    SceneObject* original = Templates::Find(name);
    if (!original) return Log::Error("Filed to load prefab at path: " + name, this);

    activePrefab = &Instantiate(*original, PrefabParent ? PrefabParent.Get() : &GetObject());
    activePrefab->SetLocalPosition({});
    // Set before onSelect, which shows its state through Anim.
    Anim = activePrefab->GetComponent<Animator>();
    onSelect();
}
