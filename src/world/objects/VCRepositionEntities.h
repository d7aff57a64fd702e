#pragma once

#include "core/data/DatabaseCategory.h"
#include "state/player/VCReactor.h"

class EntityBase;
class EntityData;
class PlayerEntities;

// Which authored entities a version may have put where the player has built something.
struct RepositionPack : VCPackBase {
    RECORD(RepositionPack, VCPackBase)
    std::vector<DatabaseCategory> Categories{DatabaseCategory()};
    std::vector<Ref<EntityData>> Entities;
};

// Moves those to the nearest free place, once the entities of an older profile have all been loaded.
class VCRepositionEntities : public VCReactor<RepositionPack> {
    OBJECT(VCRepositionEntities, Component)
public:
    using VersionUpdateInfo = RepositionPack;

    // Only one that is authored and clickable. It stays when nothing near is free.
    static void ResetEnt(EntityBase& entity);
    // The same for any entity.
    static void MoveToFreePlace(EntityBase& entity);

private:
    void ApplyPack(Player& player, const VersionUpdateInfo& pack) override;
    void RepositionOnLoad(PlayerEntities& list);

    Ref<Player> currentPlayer;
    std::vector<VersionUpdateInfo> currentPacks;
};
