/*
 * Starts the game with the prepared full town and checks that it is complete and legal. Areas must
 * be unlocked, sample producers busy, and each kind that the shop sells present at least once.
 * Finally every movable object is tested against the map at the place where it stands.
 */
#include "app/FullTown.h"
#include "economy/shop/ComponentShopData.h"
#include "entities/producers/EntityProducer.h"
#include "play/PlayTest.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "support/TestInterface.h"
#include "world/areas/Area.h"
#include "world/areas/AreaManager.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

// Slow tests and benchmarks stand on it.
class FullTownPlay : public PlayTest {
protected:
    // The town is set between the engine's start and Launch, so that the game comes up with it.
    FullTownPlay() {
        StartEngine();
        FullTown::Set();
        Launch();
    }
};

TEST_F(FullTownPlay, EverythingIsOpenAtWorkAndWhereAPlayerCouldHavePutIt) {
    EXPECT_EQ(Level(), 20);
    EXPECT_THAT(TestInterface::OpenWindows(), testing::IsEmpty());
    EXPECT_GE(PlayerEntities::Current()->GetEntities().size(), 380u);
    for (Area* area : AreaManager::Instance()->Areas()) EXPECT_TRUE(area->Unlocked()) << area->Index();
    for (std::string_view kind : {"field", "bakery", "villa", "pizzeria"})
        for (const EntityProducer* producer : All(kind)) EXPECT_TRUE(producer->IsWorking()) << kind;
    // Going through the database and not the town makes a newly added shop kind fail here until
    // the town has one.
    for (const EntityData* kind : EntityDatabase::Instance()) {
        const auto* shop = kind->GetData<ComponentShopData>();
        const bool isRoad = kind->Category() == DatabaseCategory("roads");  // which is part of the land
        if (shop && !shop->ShopPacks().empty() && !isRoad)
            EXPECT_FALSE(PlayerEntities::Current()->GetEntities(kind).empty()) << "full.json has no " << kind->Name();
    }

    // The fixed buildings stand on public ground.
    for (Area* area : AreaManager::Instance()->Areas()) area->Mode = Area::AreaMode::Normal;
    for (MapObject* object : MapObject::ObjectList()) {
        if (object->IsDynamic()) continue;
        const Vector3 place = object->GetObject().Position();
        EXPECT_TRUE(Map::CheckFreeSpace(object, place))
            << Format("{0} at {1}, {2}", object->Entity()->Name(), place.x, place.z);
    }
}
