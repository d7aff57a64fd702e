/*
 * Checks the player's list of entities: look-ups, saving and loading, ids, placements from the
 * template, and which of two players is shown. Saves hold entity records under "e", ids of removed
 * placements under "d" and stored kinds under "s". Built entities get even ids (2, 4, 6) and
 * placements odd ones (placement 1 is 3), so the two cannot collide. After a load the entities
 * exist first and their views follow over several frames.
 */
#include "EntitySamples.h"
#include "support/EntityTest.h"

using namespace samples;
using testing::ElementsAre;

namespace {

class EntityList : public EntityTest {
protected:
    EntityList() {
        Data("tables/entities/samples/_folder.json", "{}");
        // The ids are fixed because the saves written out in the tests name kinds by them, as in
        // "sId":1.
        EntityKind("samples/bakery", R"({ "id": 1, "behaviour": "samples::EntityBakery", "prefab": {},
                                        "components": { "OVEN": {} } })");
        EntityKind("stone", R"({ "id": 2, "prefab": {} })");
    }
    ~EntityList() override { onLine = nullptr; }

    static std::string Saved() { return Entities().Serialize().ToJson(); }
    static int Views(PlayerEntities& list = Entities()) { return int(list.GetObject().Children().size()); }
    // Builds the text of a save with that many stones, numbered from 1; 2 is the stone's kind id.
    static std::string Stones(int count) {
        JsonArray records;
        for (int number = 1; number <= count; ++number)
            records.Add(JsonObject{{"eId", EntityIDs::Built(number)}, {"sId", 2}});
        return JsonObject{{"e", records}}.ToJson();
    }
};

TEST_F(EntityList, LookUps) {
    StartPlayer();
    EntityBase *stone = &Create("stone"), *bakery = &Create("bakery"), *site = &Create("stone");
    // Changes the kind but not the C++ class: the site is now found under "bakery", yet not as an
    // EntityBakery.
    site->SetEntityData(&Kind("bakery"));

    EXPECT_THAT(Entities().GetEntities(&Kind("bakery")), ElementsAre(bakery, site));
    EXPECT_THAT(Entities().GetEntities(&Kind("stone")), ElementsAre(stone));
    EXPECT_THAT(Entities().GetEntities(DatabaseCategory("samples")), ElementsAre(bakery, site));
    EXPECT_THAT(Entities().GetEntities<EntityBakery>(&Kind("bakery")), ElementsAre(bakery));
    EXPECT_THAT(Entities().GetEntities(EntityBakery::StaticType()), ElementsAre(bakery));
    EXPECT_EQ(Entities().GetEntities<ISizeDefine>().size(), 3u);
    EXPECT_EQ(Entities().GetEntity("bakery"), bakery);
    EXPECT_EQ(Entities().GetEntity<EntityBakery>(), bakery);
    EXPECT_EQ(Entities().GetEntityByID(site->ID()), site);
    EXPECT_EQ(EntityHelper::Count([](EntityBase& entity) { return entity.Name() == "bakery"; }), 2);
    // The record still names the stone, the kind it was made from.
    EXPECT_EQ(site->Serialize().Get("sId", 0), 2);

    // The result may be walked while entities come and go: the destroyed bakery drops out of it,
    // and the new stones do not enter it.
    auto found = Entities().GetEntities();
    std::vector<EntityBase*> walked;
    for (EntityBase* entity : found) {
        walked.push_back(entity);
        if (entity == stone) bakery->Destroy();
        Create("stone");
    }
    EXPECT_THAT(walked, ElementsAre(stone, site));
    EXPECT_THAT(found, ElementsAre(stone, site));
    EXPECT_EQ(Entities().GetEntity(&Kind("bakery")), site);
}

TEST_F(EntityList, ComesBackFromASave) {
    StartPlayer();
    EntityBase& bakery = Create("bakery");
    bakery.GetData<ComponentOvenData>()->loaves = 4;
    bakery.StateChange(EntityState::PRODUCE);
    // Temporary entities are left out of the save, but this one still uses up id 4.
    Create("stone").SetTemporary(true);
    // Refused, so this stone stays in the list as id 6; the next one goes into storage and appears
    // under "s".
    EXPECT_FALSE(Entities().AddEntityInStorage(Create("stone"), false));
    EXPECT_TRUE(Entities().AddEntityInStorage(Create("stone"), true));
    std::string saved = R"({"e":[{"eId":2,"sId":1,"st":4,"cm":{"OVEN":{"n":4}}},{"eId":6,"sId":2}],"d":[],"s":[2]})";
    EXPECT_EQ(Saved(), saved);

    story.clear();
    SaveAndReload();
    // Depends on when a second happens to be full, so it has no fixed place in the order.
    std::erase(story, "oven.Second");
    // The old entities go first. State and data are read before there is a view, so the state is
    // told once more when the view comes, and Start comes last.
    EXPECT_THAT(story, ElementsAre("Clear", "oven.ViewDisable", "ViewDisable", "oven.Destroy", "oven.Init", "Init",
                                   "oven.Read", "oven.PRODUCE", "NONE>PRODUCE", "AfterRead", "oven.ViewEnable",
                                   "ViewEnable", "oven.PRODUCE", "PRODUCE>PRODUCE", "Start"));
    EXPECT_EQ(Saved(), saved);
    // Follows the highest saved id, 6; the 8 of the stored stone is free again.
    EXPECT_EQ(Create("stone").ID(), 8);
    Restart();
    EXPECT_EQ(Find("bakery").GetData<ComponentOvenData>()->loaves, 4);
    EXPECT_THAT(Entities().GetEntitiesInStorage(2), ElementsAre(&Kind("stone")));
    EXPECT_TRUE(Entities().RemoveEntityFromStorage(&Kind("stone")));
    EXPECT_FALSE(Entities().RemoveEntityFromStorage(&Kind("stone")));
}

TEST_F(EntityList, OnlyAStatesNumberIsReadAsOne) {
    StartPlayer();
    EntityBase& stone = Create("stone");
    // 13 is the last state taken. -252 would turn into a valid 4 if cut down to a byte, so the
    // range has to be checked on the full number. Fractions and text are refused too.
    for (auto [saved, state] : {std::pair<JsonValue, EntityState>{13, EntityState::MOVE_OUT_SAD},
                                {14, EntityState::NONE},
                                {1750075268, EntityState::NONE},
                                {-252, EntityState::NONE},
                                {4.5, EntityState::NONE},
                                {"4", EntityState::NONE}}) {
        stone.Deserialize({{"st", saved}});
        EXPECT_EQ(stone.CurrentEntityState(), state) << saved.ToJson();
    }
}

TEST_F(EntityList, PlacementsStayUntilTheyAreRemovedInPlay) {
    // Makes placement 4 temporary during its own Init, which must not count as removing it.
    onLine = [](const std::string& line, EntityBase& entity) {
        if (line == "Init" && entity.ID() == EntityIDs::Authored(4)) entity.SetTemporary(true);
    };
    StartPlayer(R"({ "position": [10, 0, 0], "entityPlacements": { "placements": [
        { "number": 1, "kind": "bakery", "Position": [1, 0, 2], "IsFlipped": true, "state": { "cm": { "OVEN": { "n": 7 } } } },
        { "number": 2, "kind": "stone" }, { "number": 3, "kind": "stone" }, { "number": 4, "kind": "bakery" } ] } })");
    auto placed = [](int number) { return Entities().GetEntityByID(EntityIDs::Authored(number)); };
    EXPECT_EQ(placed(1)->ViewGameObject()->Position(), Vector3(11, 0, 2));
    EXPECT_TRUE(PlayerEntities::GetOriginalFlipped(placed(1)->ID()));
    // Compares 7 first and then lowers it, so the save below holds 6.
    EXPECT_EQ(placed(1)->GetData<ComponentOvenData>()->loaves--, 7);
    placed(2)->Destroy();
    // Made temporary in play, this one counts as removed like the destroyed one: ids 5 and 7 under
    // "d".
    placed(3)->SetTemporary(true);

    // The second round shows that the removals are also kept by a save made after a load.
    for (int round = 0; round < 2; ++round) {
        SaveAndReload();
        EXPECT_THAT(Entities().GetEntities(), ElementsAre(placed(1), placed(4)));
        EXPECT_EQ(Saved(), R"({"e":[{"eId":3,"st":3,"cm":{"OVEN":{"n":6}}}],"d":[5,7],"s":[]})");
    }
}

TEST_F(EntityList, RecordsOfUnknownKindsAreKeptWithTheirIds) {
    StartPlayer();
    // Kind 77 is unknown and record 9 has no kind, so neither becomes an entity. The highest id is
    // taken, so numbering starts over at 2, finds it held by a kept record, and gives 4.
    LoadEntities(R"({"e":[{"eId":2,"sId":77,"x":1},{"eId":9,"lv":2},{"eId":65534,"sId":2}],"s":[77]})");
    EXPECT_EQ(Create("stone").ID(), 4) << "the numbers wrap, and pass over those in use";
    EXPECT_EQ(Saved(), R"({"e":[{"eId":65534,"sId":2},{"eId":4,"sId":2},{"eId":2,"sId":77,"x":1},{"eId":9,"lv":2}],)"
                       R"("d":[],"s":[77]})");

    // A requested id that is taken is reported, and the entity gets the next free one, 6.
    EXPECT_EQ(EntityBase::Create(&Kind("stone"), {}, 4)->ID(), 6);
    EXPECT_TRUE(TookOneError("already in use"));
}

TEST_F(EntityList, AnEntityThatFailsToLoadFailsTheLoadButNotTheOthers) {
    StartPlayer();
    onLine = [](const std::string& line, EntityBase&) {
        if (line == "oven.Read") throw std::runtime_error("burnt");
    };
    // The bakery's component throws while reading; the stone's unknown component does no harm, and
    // its state 7 is read.
    LoadEntities(R"({"e":[{"eId":2,"sId":1,"cm":{"OVEN":{}}},{"eId":4,"sId":2,"st":7,"cm":{"GONE":{}}}]})");
    EXPECT_TRUE(TookOneError("bakery 2: burnt"));
    // Saving is refused after such a load, as it would replace the good record with an incomplete
    // list.
    EXPECT_FALSE(Me().Save(true));
    EXPECT_EQ(Entities().GetEntityByID(4)->CurrentEntityState(), EntityState::BROKEN);
}

// Stays -1 until the list reports itself loaded, and then holds the number of views at that
// moment.
int viewsWhenLoaded = -1;
void NoteLoaded(PlayerEntities& list) { viewsWhenLoaded = int(list.GetObject().Children().size()); }

TEST_F(EntityList, AfterALoadViewsComeFiveAFrame) {
    StartPlayer();
    PlayerEntities::OnLoaded.Add<&NoteLoaded>();
    Me().Load({{"en", Stones(12)}});
    ASSERT_TRUE(RunUntil([] { return Views() > 0; }));
    // The player counts as loaded while most of the views are still to come.
    EXPECT_TRUE(Me().Loaded());
    EXPECT_EQ(Views(), 5);

    EntityBase::Create(&Kind("bakery"), {});
    Frames();
    EXPECT_EQ(Views(), 10);
    EXPECT_EQ(viewsWhenLoaded, -1);
    Frames();
    // The last frame adds the 2 remaining stones and the new bakery: 12 + 1 = 13.
    EXPECT_EQ(viewsWhenLoaded, 13);
    EXPECT_THAT(story, testing::Contains("Start"));
}

TEST_F(EntityList, ALargeFarmIsThereBeforeTheLoadingScreenHasFaded) {
    StartPlayer();
    Await(Me().Load({{"en", Stones(400)}}));
    Frames();
    EXPECT_LT(Views(), 50);
    // 20 frames in all. At five a frame that would be 100 views, so the share per frame has to
    // grow with the farm.
    Frames(19);
    EXPECT_EQ(Views(), 400);
}

TEST_F(EntityList, AnEntityThatFailsToSaveKeepsItsFormerRecordAndNoOtherOut) {
    StartPlayer();
    auto& oven = *Create("bakery").GetData<ComponentOvenData>();
    oven.loaves = 3;
    Me().Save();
    // A negative number makes the oven throw when it is saved. The bakery's earlier record with 3
    // is kept, and the new stone is saved beside it.
    oven.loaves = -1;
    Create("stone");
    SaveAndReload();
    EXPECT_TRUE(TookOneError("Negative loaves"));
    EXPECT_EQ(Find("bakery").GetData<ComponentOvenData>()->loaves, 3);
    EXPECT_EQ(Entities().CountOf(&Kind("stone")), 1);
}

TEST_F(EntityList, OfTwoPlayersOnlyOneIsShownAndDriven) {
    StartPlayer();
    EntityBase& own = Create("bakery");
    // The visited bakery has the same id as the player's own, 2, so the two lists must be kept
    // apart.
    Player& visited = VisitFriend({{"en", R"({"e":[{"eId":2,"sId":1}]})"}});
    Ref<EntityBase> theirs = PlayerEntities::Active()->GetEntity("bakery");
    ASSERT_NE(theirs, &own);

    auto &ownOven = *own.GetData<ComponentOvenData>(), &theirOven = *theirs->GetData<ComponentOvenData>();
    ownOven.frames = theirOven.frames = 0;
    Frames(3);
    EXPECT_EQ(ownOven.frames, 0);
    EXPECT_EQ(theirOven.frames, 3);
    EXPECT_TRUE(theirs->ViewObject());
    // The player's own entities get no view while another player is shown.
    EXPECT_FALSE(own.ViewObjectCreate());
    EXPECT_EQ(EntityBase::Create(&Kind("stone"), {})->GetPlayer(), &visited);

    story.clear();
    // Ends the visit by force, without the usual way home.
    DestroyNow(&visited.GetObject());
    Me().SetEnabled(true);
    Frames();
    EXPECT_FALSE(theirs);
    EXPECT_EQ(story.front(), "Clear");
    EXPECT_TRUE(own.ViewObject());
    // The own bakery gets its view back but does not start a second time.
    EXPECT_THAT(story, testing::Not(testing::Contains("Start")));
}

using SlowEntityList = EntityList;

TEST_F(SlowEntityList, WhenAllIdsAreTakenNoEntityIsMade) {
    StartPlayer();
    for (int i = 0; i < EntityIDs::MaxNumber; ++i) ASSERT_TRUE(EntityBase::Create(&Kind("stone"), {}));
    EXPECT_FALSE(EntityBase::Create(&Kind("stone"), {}));
    EXPECT_TRUE(TookOneError("All entity ids are taken"));

    // Frees one number in the middle; the search must come round to it although the later ones are
    // all taken.
    Entities().GetEntityByID(10)->Destroy();
    EXPECT_EQ(EntityBase::Create(&Kind("stone"), {})->ID(), 10);
}

// Generous, since it also runs unoptimised and on busy machines: it is there for work that grows faster than the farm.
TEST_F(SlowEntityList, NoFrameOfLoadingALargeFarmIsLong) {
    StartPlayer();
    for (int i = 0; i < 1500; ++i) EntityBase::Create(&Kind("bakery"), {})->GetData<ComponentOvenData>()->loaves = 1;
    Frames();
    Me().Save();

    double longest = 0;
    // Goes on after the load routine has ended, until the list has finished as well, so the frames
    // that make views are measured too.
    for (RoutineHandle load = Me().Load(); load || Entities().IsLoading();) {
        // Processor time, so waiting does not count as a long frame.
        std::clock_t before = std::clock();
        Frames();
        longest = std::max(longest, double(std::clock() - before) / CLOCKS_PER_SEC);
    }
    EXPECT_EQ(Views(), 1500);
    EXPECT_LT(longest, 0.5);
}

}
