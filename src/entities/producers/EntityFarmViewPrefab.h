#pragma once

#include "entities/producers/EntityFarmView.h"

class ItemData;

// A field's view that has a template for each crop, with the animator on its root. A template is read only when it
// is needed, and not in the frame that asked for it.
class EntityFarmViewPrefab : public EntityFarmView {
    OBJECT(EntityFarmViewPrefab, EntityFarmView)
public:
    struct PrefabLink {
        RECORD(PrefabLink)
        std::string AssetRef;  // the template's name
        std::vector<Ref<ItemData>> ItemList;
    };

protected:
    void SelectAnimator(const EntityProduction* production, Callback<> onSelect) override;

private:
    static constexpr int NoLink = -1;

    int FindLink(const ItemData* item) const;
    void FinishLoad();

    Ref<SceneObject> PrefabParent;
    std::vector<PrefabLink> PrefabLinks;  // of two for one item, the later counts

    int activeLink = NoLink;
    Ref<SceneObject> activePrefab;
    Callback<> onLoaded;  // of the latest selection, while its template is not there yet
};
