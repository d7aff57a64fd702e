#include "app/StoredProfileTest.h"
#include "entities/producers/EntityAnimal.h"
#include "state/items/PlayerItems.h"

using OldProfile = StoredProfileTest;

// A farm of level 15, as the game saved it before there were areas, quests and orders. Some of its buildings stand on
// what is the town's own ground today.
TEST_F(OldProfile, AFarmFromBeforeTheTownKeepsItsBuildingsAndGoods) {
    ProfileDictionary old;
    const std::string file = Disk::Read(Disk::GameFolder() / "tests/app/OldProfile.json").value();
    for (const auto& [key, section] : JsonObject::FromJson(file))
        old[key] = section.IsText() ? section.AsText() : section.ToJson();

    Start();
    RestartWith(old);
    ASSERT_TRUE(Me().Loaded()) << Me().LastLoadError();
    EXPECT_EQ(Me().Level(), 15);
    for (int load = 1; load <= 2; ++load) {
        SCOPED_TRACE(load);
        const ProfileDictionary saved = Saved();
        EXPECT_EQ(saved.at("it"), old["it"]);
        std::map<int, JsonObject> entities;
        for (const JsonValue& record : JsonObject::FromJson(saved.at("en")).GetArray("e"))
            entities[record.AsObject().Get("eId", 0)] = record.AsObject();
        for (const JsonValue& before : JsonObject::FromJson(old["en"]).GetArray("e")) {
            const int id = before.AsObject().Get("eId", 0);
            const EntityBase* entity = PlayerEntities::Current()->GetEntityByID(id);
            ASSERT_TRUE(entity && entity->ViewObject()) << before.ToJson();
            entities[id].Remove("terms");  // which sites tell only since
            // Animals walk about.
            if (!dynamic_cast<const EntityAnimal*>(entity))
                EXPECT_EQ(JsonValue(entities[id]).ToJson(), before.ToJson());
        }
        RestartWith(saved);
    }
}
