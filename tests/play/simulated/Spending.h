#pragma once

#include "play/simulated/Occupation.h"

class Area;
class ComponentRepairableData;
class EntityBase;
class EntityRepairable;

namespace Simulated {

// What he does with his coins and materials. What he can't pay yet, he saves for.
class Spending : Occupation {
public:
    using Occupation::Occupation;

    void Spend();
    void MakeRoom();
    const ItemList& SavingFor() const { return savingFor; }

private:
    struct Site {
        Ref<EntityData> kind;
        double due = 0;
    };

    bool Affords(const ItemList& price, bool isForQuest = false);
    void Build();
    bool Buy(EntityData& kind);
    // Or save for it, or for the yard that it lives in.
    void Get(EntityData& kind);
    void BuyLand(Area& area, bool isForQuest = false);

    void BuyForQuests();
    void OpenPaidLand();
    void RepairRuins();
    void Repair(EntityBase& ruin, ComponentRepairableData& repair);
    void Repair(EntityRepairable& ruin);
    void BuyWhatIsNew();
    void EnlargeAttractions();
    // The next thing in the manor's rooms, in its simplest form.
    void DecorateRooms();
    // A footpath along the edge of each plot.
    void LayRoads();

    std::vector<Site> sites;
    std::set<const Area*> paved;
    ItemList savingFor;
};

}
