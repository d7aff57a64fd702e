/*
 * Tests the life of a construction site: a building is pulled out of the shop, dragged, paid for,
 * left to its time and unpacked into the finished entity. The fixture declares a few cheap kinds,
 * starts a map with 100 coins and hooks recording functions to global events, so that a test moves
 * touches and time and then reads what was told, charged and left standing. Kinds and other data
 * are declared before Start(), which loads the scene. A purchase is PullOut() followed by a
 * release of the finger, and Buy() does both.
 */
#include "camera/GameCamera.h"
#include "camera/GroundGeometry.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/Messages.h"
#include "economy/boosters/VIP.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/EntityBuildData.h"
#include "economy/shop/ExShop.h"
#include "engine/draw/Camera.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/producers/EntityAnimal.h"
#include "presentation/effects/AudioController.h"
#include "support/MapObjectTest.h"
#include "ui/requests/GUIController.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Where most sites go. A footprint two cells wide has its middle on a corner between cells, so the
// tests ask StandingAt() for a point half a unit off.
constexpr Vector3 Plot{4, 0, 4};

// What the hooks below recorded, in the order of the calls. Tests compare the whole list, so an
// event too many fails them just like a missing one.
std::vector<std::string> told, sounds;
GUIController::Elements dialog;
// The two answers to the latest request for missing items, kept so that a test can give one much
// later, even after a reload.
Callback<> acceptShortage, declineShortage;
bool barShown = false;
int refusals = 0;

void NotePlaced() { told.push_back("placed"); }
void NoteConfirm(EntityBuilder&, bool confirmed) { told.push_back(confirmed ? "confirmed" : "dropped"); }
void NoteUnpack() { told.push_back("unpacked"); }
void NoteBuilt(EntityBase&, bool built) { told.push_back(built ? "built" : "abandoned"); }
void NoteSound(std::string_view id, float) { sounds.emplace_back(id); }
void NoteBar(bool shown) { barShown = shown; }
void NoteRefusal() { ++refusals; }
void NoteDialog(const GUIController::Elements& elements, const std::string&, const Callback<>&) { dialog = elements; }
void NoteShortage(const ItemList&, Callback<> accept, Callback<> decline, const Item&) {
    acceptShortage = accept;
    declineShortage = decline;
}
// A veto for two different events: the camera's check of a click in PullOut() and the start of a
// build.
bool Refuse() { return false; }
// Clearing the reference tells the map that there is nothing to drag.
void RefuseDrag(IMapObject*& object) { object = nullptr; }
bool RefuseCell(IMapObject&, Node&) { return false; }
// Shuts the cells up to 5 units round Plot, so a spot 7 units away stays free.
bool RefuseAroundPlot(IMapObject&, Node& node) { return glm::distance(node.WorldPosition(), Plot) > 5; }

class ConstructionSite : public MapObjectTest {
protected:
    // The kinds differ in one thing each: hut has a price and a time, bench no time, hall a
    // finishing price on top, and shed costs a plank that the player doesn't own, which brings up
    // the shortage request.
    ConstructionSite() {
        ItemKind("plank", "goods", R"("BasicPrice": 20)");
        ItemKind("medal");
        ForSale("hut", R"("Item": { "coins": 60 }, "time": 100)");
        ForSale("bench", R"("Item": { "coins": 60 })");
        ForSale("hall", R"("Item": { "coins": 60 }, "time": 100, "FinalizePrice": { "coins": 5, "plank": 2 })");
        ForSale("shed", R"("Item": { "plank": 1 }, "time": 100)");
    }

    // The first of a kind brings one medal, any further one ten.
    void ForSale(std::string_view name, std::string_view terms, int size = 2) {
        // The same terms go into both packs, so the medals alone tell which pack a building was
        // bought on.
        EntityKind(name, Format(R"({
            "prefab": { "use": "world/Standing", "set": { "picture/SpriteRenderer.sprite": "storage_barn" } },
            "components": { "MAP": { "Size": [{1}, 2, {1}] }, "JOB": {}, "SHOP": { "soundOnPurchase": "hammer", "shopPacks": [
                { "maxSelfCount": 1, "Rewards": { "medal": 1 }, {0} }, { "maxSelfCount": 9, "Rewards": { "medal": 10 }, {0} }
            ] } } })",
                                terms, size));
    }

    void Start() {
        StartOnMap(R"({ "use": "services/Bubbles" }, { "use": "services/Pricing" })");
        // Enough for one building at 60 but not for a second, so tests that pay for two give more
        // first.
        Give("coins", 100);
        EntityBuilder::OnGlobalPlaced.Add<&NotePlaced>();
        EntityBuilder::OnGlobalConfirm.Add<&NoteConfirm>();
        EntityBuilder::OnGlobalUnpack.Add<&NoteUnpack>();
        EntityBuilder::OnGlobalBuilt.Add<&NoteBuilt>();
        AudioController::OnAudioRequested2D.Add<&NoteSound>();
        Map::OnConfirmUIRequested.Add<&NoteBar>();
        GUIController::CallDialog.Add<&NoteDialog>();
        Payment::OnConfirmationRequested.Add<&NoteShortage>();
    }

    // As out of the shop: under a finger that the camera doesn't own, and at once.
    static Ref<EntityBuilder> PullOut(std::string_view kind, bool takeMoney = true, Vector3 at = Plot) {
        WorldTouches::LookAt(at);
        // Hooked for the press alone: the camera leaves this touch to the new site, while later
        // touches of the test are checked as usual.
        GameCamera::OnClickValidate.Add<&Refuse>();
        WorldTouches::Press(at);
        GameCamera::OnClickValidate.Remove<&Refuse>();
        return EntityBuilder::CreateDraggable(Kind(kind), takeMoney);
    }
    // The site may be gone by the time this returns, either dropped or already replaced by its
    // building. The Ref is empty then, and tests rely on that.
    static Ref<EntityBuilder> Buy(std::string_view kind, bool takeMoney = true, Vector3 at = Plot) {
        Ref<EntityBuilder> site = PullOut(kind, takeMoney, at);
        WorldTouches::Release();
        return site;
    }
    // Waits out the 100 that hut and hall take and forgets the events of the purchase, so told
    // starts with the unpacking.
    static Ref<EntityBuilder> Completed(std::string_view kind) {
        Ref<EntityBuilder> site = Buy(kind);
        Pass(100);
        told.clear();
        return site;
    }
    static void TapPlot() {
        WorldTouches::LookAt(Plot);
        WorldTouches::Tap(Plot);
    }
    static EntityBuilder* Site() { return Entities().GetEntity<EntityBuilder>(); }
    // Asks for more than the count: as long as a site is found, whatever its kind, the answer is
    // no.
    static bool Stands(std::string_view kind) { return !Site() && Entities().CountOf(&Kind(kind)) == 1; }
    static int Timer() { return Site()->GetData<ComponentJobQueueData>()->Timer(); }
    // The completing button is the last element. The cast to a reference throws if something else
    // is there, so a wrong dialog fails the test.
    static void PressComplete() { dynamic_cast<GUIController::ButtonDefault&>(*dialog.back()).Action(); }
};

TEST_F(ConstructionSite, ABuildingIsDraggedPaidBuiltAndUnpacked) {
    Start();
    Ref<EntityBuilder> site = PullOut("hut");
    // Under the finger the site has no tent yet and is left out of the save.
    EXPECT_FALSE(site->GetViewComponent<TentViewController>());
    EXPECT_EQ(site->GetMapObject(), Map::DraggedObject());
    EXPECT_EQ(SavedSection("en").GetArray("e").Count(), 0u);
    // The turn given during the drag has to pass through the site to the finished hut, which is
    // checked at the end.
    site->GetMapObject()->SetFlipped(true);

    WorldTouches::Release();
    ASSERT_TRUE(site->GetViewComponent<TentViewController>());
    EXPECT_FALSE(barShown);
    EXPECT_EQ(Count("coins"), 40);
    EXPECT_EQ(StandingAt(Plot - 0.5f), site);
    EXPECT_THAT(told, ElementsAre("placed", "confirmed"));

    // With nearly all of its 100 still to go, a tap must not open the site.
    TapPlot();
    RunFor(2);
    EXPECT_FALSE(site->IsComplete());
    EXPECT_EQ(AllocationsIn([] { Frames(5); }), 0u);
    Pass(100);
    RunFor(1);
    EXPECT_EQ(site->CurrentEntityState(), EntityState::IDLE);
    // The hut has no finishing price, so no bubble is left when it is done. The hall shows one in
    // that state.
    EXPECT_EQ(site->GetBubbleNode()->Count(), 0);

    // Held separately because the tent outlives its site: the hut stands a second after the tap,
    // and the tent is gone about three seconds later.
    Ref<SceneObject> tent = site->ViewGameObject();
    TapPlot();
    // The tap only starts the opening. The site is still there, but may not be dragged away any
    // more.
    ASSERT_TRUE(site);
    EXPECT_FALSE(site->GetMapObject()->Draggable());
    RunFor(1);
    ASSERT_TRUE(Stands("hut"));
    EXPECT_EQ(Find("hut").Position(), Plot);
    EXPECT_TRUE(MapOf(Find("hut")).IsFlipped());
    EXPECT_EQ(StandingAt(Plot - 0.5f), &Find("hut"));
    EXPECT_EQ(Count("medal"), 1);
    EXPECT_THAT(told, ElementsAre("placed", "confirmed", "unpacked", "built"));

    EXPECT_TRUE(tent);
    RunFor(3.2);
    EXPECT_FALSE(tent);
}

TEST_F(ConstructionSite, ItsTentTakesNoTapsForWhatIsSeenOverIt) {
    Start();
    Buy("hut");
    // Without its height the view direction runs along the ground, so the probed point lies
    // straight behind the plot as the camera sees it.
    const Vector3 view = GroundGeometry::GetCamera()->GetObject().Forward();
    auto taken = [&](float behind) {
        return Map::Instance()->GetObject(Plot + behind * Normalized(view * Vector3(1, 0, 1)), 0) != nullptr;
    };
    // A tap 1.6 behind the middle still hits the site and one at 3.5 goes past it. Once the hut
    // stands, its picture covers the farther point as well.
    EXPECT_TRUE(taken(1.6f));
    EXPECT_FALSE(taken(3.5f));
    Pass(100);
    TapPlot();
    RunFor(1);
    ASSERT_TRUE(Stands("hut"));
    EXPECT_TRUE(taken(3.5f)) << "the roof hides it";
}

TEST_F(ConstructionSite, AHouseAFieldAndAnAnimalAreBoughtInTheRealGame) {
    StartGame();
    // Loading takes a number of frames, and the places below are taken from entities that must be
    // there first.
    RunUntil([] { return Player::Current() && Me().Loaded() && !Entities().IsLoading(); });
    Give("coins", 1000);

    // Where it can't be placed, letting go doesn't buy it.
    const double coins = Count("coins");
    Buy("cow", true, Find("bakery").Position());
    EXPECT_TRUE(Map::IsDragging());
    Map::Instance()->DragCancel(false);
    RunFor(1);
    EXPECT_EQ(Count("coins"), coins);

    std::pair<const char*, Vector3> cases[] = {
        {"cottage", {8, 0, -13}},
        {"field", {-5, 0, -3}},
        {"cow", Find("cow_pasture").Position() + Vector3(2, 0, 2)},  // seen as its barn
        {"cow", {8, 0, -17}}};                                       // goes to its yard by itself
    for (auto [name, place] : cases) {
        SCOPED_TRACE(name);
        // The village may already own some of the kind, so the test looks for one more and not for
        // a fixed number.
        int before = Entities().CountOf(&Kind(name));
        // No Ref means that the building came at the release. Otherwise the time of its pack has
        // to pass and a tap has to open it.
        if (Ref<EntityBuilder> site = Buy(name, true, place)) {
            ASSERT_TRUE(site->IsSet());
            Pass(site->Pack()->time);
            WorldTouches::Tap(site->Position());
        }
        RunFor(2);
        EXPECT_FALSE(Site());
        EXPECT_EQ(Entities().CountOf(&Kind(name)), before + 1);
    }
}

using SlowConstructionSite = ConstructionSite;

// While it is dragged, a kind's view belongs to a site and not to its own behaviour: none may mind that.
TEST_F(SlowConstructionSite, EveryBuildingOfTheVillageCanBeBought) {
    Start();
    // Level and money are raised so that they don't shut kinds out of the loop.
    Me().SetLevel(50);
    Give("coins", 1'000'000);
    for (EntityData* kind : EntityDatabase::Instance()) {
        // The shed is skipped because its missing plank would bring up the shortage request
        // instead of a purchase. A cow is bought in the test before this one.
        if (!ExShop::CanBuy(kind).IsSuccess() || kind->BehavesAs<EntityAnimal>() || kind == &Kind("shed")) continue;
        SCOPED_TRACE(kind->Name());
        // Build() ends the wait for kinds that take time. Those without a time have left no site
        // to call it on.
        if (Ref<EntityBuilder> site = Buy(kind->Name())) site->Build();
        Frames(2);
        ASSERT_TRUE(Stands(kind->Name()));
        // The next kind is bought on the same plot, so it has to be cleared.
        for (EntityBase* entity : Entities().GetEntities()) entity->Destroy();
    }
}

TEST_F(ConstructionSite, WhatTakesNoTimeStandsAtOnce) {
    Start();
    Buy("bench");
    EXPECT_TRUE(Stands("bench"));
    EXPECT_EQ(Count("coins"), 40);
    // Without a time the unpacking is left out: compare the list of the hut, which has "unpacked"
    // before "built".
    EXPECT_THAT(told, ElementsAre("placed", "confirmed", "built"));
}

TEST_F(ConstructionSite, WhatWasPackedAwayIsPutUpFreeAndAtOnce) {
    Start();
    Entities().AddEntityInStorage(Create("hut"), true);
    // With takeMoney false the hut comes out of the storage: the coins stay at 100, its time of
    // 100 is skipped, and the storage ends up empty.
    Buy("hut", false);
    EXPECT_TRUE(Stands("hut"));
    EXPECT_EQ(Count("coins"), 100);
    EXPECT_THAT(Entities().GetEntitiesInStorage(Kind("hut").id), IsEmpty());
}

TEST_F(ConstructionSite, TheBoosterCutsTheTimeAndRoundsUp) {
    Data("settings/VIP.json", R"({
        "Bonuses": [{ "is": "DecorBonusAbility", "name": "quick", "singleDecorPercent": 30, "maxPercent": 100 }],
        "Settings": [{ "BoosterType": "ReduceConstructionTime", "Bonuses": ["quick"] }] })");
    ForSale("booth", R"("Item": { "coins": 1 }, "time": 7)");
    Start();
    VIP::BoosterAddLevel(BoosterType::ReduceConstructionTime);
    Ref<EntityBuilder> site = Buy("booth");
    // 30 percent off 7 leaves 4.9, which rounds up to 5.
    EXPECT_EQ(site->GetData<ComponentJobQueueData>()->GetCurrentJob()->Length(), 5);
    site->Destroy();

    // Three more levels make four, and 4 times 30 is 120 percent, which maxPercent holds at 100.
    // No time is left, so the booth stands at once.
    for (int level = 2; level <= 4; ++level) VIP::BoosterAddLevel(BoosterType::ReduceConstructionTime);
    Buy("booth");
    EXPECT_TRUE(Stands("booth"));
}

TEST_F(ConstructionSite, ADroppedPurchaseLeavesNothingBehind) {
    Start();
    PullOut("bench");
    Map::Instance()->DragCancel(false);
    // The finger goes up after the purchase is cancelled already, and this must add no further
    // event.
    WorldTouches::Release();
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("placed", "dropped", "abandoned"));

    // Leaves 59 coins, one short of the price, so letting go drops the hut and takes nothing.
    Items().RemoveItem(ItemId("coins"), 41);
    Buy("hut");
    EXPECT_THAT(told, ElementsAre("placed", "dropped"));
    EXPECT_TRUE(Entities().GetEntities().empty());
    EXPECT_FALSE(StandingAt(Plot));
    EXPECT_EQ(Count("coins"), 59);
}

TEST_F(ConstructionSite, APaymentMayAnswerLater) {
    Start();
    Give("gems", 50);
    Buy("shed");
    declineShortage();
    EXPECT_FALSE(Site());

    Buy("shed");
    // The site that asked is gone after the reload. Its old answer, given afterwards, must neither
    // bring it back nor take gems.
    SaveAndReload();
    acceptShortage();
    EXPECT_FALSE(Site());
    EXPECT_EQ(Count("gems"), 50);

    Ref<EntityBuilder> site = Buy("shed");
    RunFor(1);
    // Until the answer comes the site stays unset, and its time doesn't run.
    EXPECT_FALSE(site->IsSet());
    acceptShortage();
    // The full 100 are left although a second has passed since the release: the time starts with
    // the payment. The gems pay for the missing plank.
    EXPECT_EQ(Timer(), 100);
    EXPECT_LT(Count("gems"), 50);
}

TEST_F(ConstructionSite, OnlyWhatIsShownToFitIsBoughtByLettingGo) {
    ForSale("mill", R"("Item": { "coins": 60 }, "time": 100)", 3);
    Start();
    Messages::OnMessageShowRequested.Add<&NoteRefusal>();
    EntityBase& bench = Create("bench", Plot);
    // The mill is three cells wide, so its middle lies half a unit off Plot. With the bench on x 3
    // to 5, a mill at middle covers 2 to 5, at edge 1 to 4 and at beside 0 to 3, which is the
    // first that is free.
    const Vector3 middle = Plot + Vector3(-0.5f, 0, 0.5f), edge = middle - AxisRight, beside = edge - AxisRight;
    // Held at edge, the mill is shown at beside during the drag and bought there. Held at middle
    // it finds no place. The refused case goes first, as it expects the 100 coins untouched.
    for (const auto& [held, place, isBought] : {std::tuple(middle, middle, false), {edge, beside, true}}) {
        SCOPED_TRACE(isBought);
        refusals = 0;
        Ref<EntityBuilder> site = PullOut("mill", true, held);
        EXPECT_EQ(site->Position(), place);
        EXPECT_EQ(refusals, isBought ? 0 : 1);
        WorldTouches::Release();
        EXPECT_EQ(site->Position(), place);
        EXPECT_EQ(site->IsSet(), isBought);
        EXPECT_EQ(barShown, !isBought);
        EXPECT_EQ(Count("coins"), isBought ? 40 : 100);
        // Takes the unbought mill out of the drag before the next round.
        Map::Instance()->DragCancel(false);
        Frames();
    }
    EXPECT_EQ(StandingAt(Plot + 0.5f), &bench);
}

TEST_F(ConstructionSite, ADragThatNeverBeginsDropsThePurchase) {
    Start();
    Map::OnValidateDragObject.Add<&RefuseDrag>();
    // The drag is refused before it starts, so "dropped" comes with no "placed" before it.
    EXPECT_FALSE(Buy("hut"));
    EXPECT_THAT(told, ElementsAre("dropped"));
    EXPECT_EQ(Count("coins"), 100);
}

TEST_F(ConstructionSite, WorkThatAScriptStartsInTheDragOutlivesIt) {
    Start();
    Ref<EntityBuilder> site = PullOut("hut");
    // The script sets 50 while the site is still under the finger. The release has to confirm the
    // site without setting the time back to the hut's own 100.
    site->BuildTimerStart(50, true, true);
    Frames(2);
    WorldTouches::Release();
    ASSERT_TRUE(site);
    EXPECT_FALSE(Map::IsDragging());
    EXPECT_NEAR(Timer(), 50, 1);
    EXPECT_THAT(told, ElementsAre("placed", "confirmed"));
}

TEST_F(ConstructionSite, WithoutAPlaceItStaysInTheDrag) {
    Start();
    Map::IsNodeAvailable.Add<&RefuseCell>();
    Ref<EntityBuilder> site = Buy("hut");
    ASSERT_TRUE(site);
    EXPECT_TRUE(Map::IsDragging());
    // Letting go has bought nothing, so the map shows its bar and leaves the decision to the
    // player.
    EXPECT_TRUE(barShown);
    EXPECT_EQ(Count("coins"), 100);

    // While the camera is blocked for the UI, a cancel is refused. The site serves as the key of
    // the block and has to be passed again to lift it.
    GameCamera::Block(site, GameCamera::Restrictions::UI);
    EXPECT_FALSE(Map::Instance()->DragCancel(false));
    GameCamera::Unblock(site);
    EXPECT_TRUE(Map::Instance()->DragCancel(false));
    EXPECT_FALSE(site);
}

TEST_F(ConstructionSite, WithNoPlaceNearItWaitsWhereTheFingerLeftItAndIsDraggedOn) {
    Start();
    Map::IsNodeAvailable.Add<&RefuseAroundPlot>();
    Ref<EntityBuilder> site = Buy("hut");
    ASSERT_TRUE(site);
    EXPECT_EQ(site->Position(), Plot);
    // Accepting is refused too, and the site must not jump to some other place or be charged for.
    EXPECT_FALSE(Map::Instance()->DragAccept(false));
    EXPECT_EQ(site->Position(), Plot);
    EXPECT_EQ(Count("coins"), 100);

    // 7 units away lies outside the circle of 5 that RefuseAroundPlot shuts, so the same drag can
    // end in a purchase here.
    const Vector3 farther = Plot + Vector3(7, 0, 0);
    Carry(*site, farther);
    WorldTouches::Release();
    EXPECT_TRUE(site->IsSet());
    EXPECT_EQ(site->Position(), farther);
    EXPECT_EQ(Count("coins"), 40);
}

TEST_F(ConstructionSite, AfterAVetoAndAfterAPurchaseMovesAreConfirmedAsBefore) {
    Start();
    EntityBase& bench = Create("bench", {-4, 0, -4});
    // Moves a building by 2, lets go and tells whether the bar came up. The cancel ends that move,
    // so the next call starts afresh.
    auto asksToConfirm = [](EntityBase& moved) {
        Carry(moved, moved.Position() + Vector3(2, 0, 0));
        WorldTouches::Release();
        bool asked = barShown;
        Map::Instance()->DragCancel(true);
        return asked;
    };

    // This veto comes after the drop: "placed" is told, "confirmed" isn't, and the coins stay.
    EntityBuilder::OnStartBuild.Add<&Refuse>();
    EXPECT_FALSE(Buy("hut"));
    EXPECT_THAT(told, ElementsAre("placed"));
    EXPECT_EQ(Count("coins"), 100);
    // Letting go confirms a purchase by itself. That must not stick to the map after a veto or a
    // success, or moved buildings would be confirmed without asking.
    EXPECT_TRUE(asksToConfirm(bench));

    EntityBuilder::OnStartBuild.Clear();
    Ref<EntityBuilder> site = Buy("hut");
    EXPECT_TRUE(asksToConfirm(*site));
    EXPECT_TRUE(site);
}

TEST_F(ConstructionSite, WhatWaitsForItsTickKeepsItsPlaceAndTurnWhenTheNextIsPulledOut) {
    Start();
    EntityBase& bench = Create("bench", {-4, 0, -4});
    const Vector3 moved{-4, 0, -1};
    Carry(bench, moved);
    WorldTouches::Release();
    // The bench is now moved and turned, but nobody has confirmed it. Pulling out the next
    // building takes over the drag and has to keep both changes.
    ViewOf(bench).SetFlipped(true, true);
    Frames();
    Ref<EntityBuilder> site = PullOut("hut");
    EXPECT_EQ(bench.Position(), moved);
    EXPECT_TRUE(MapOf(bench).IsFlipped());
    EXPECT_EQ(Map::DraggedObject(), site->GetMapObject());
}

TEST_F(ConstructionSite, ATentThatOpensLeavesTheNextDragAlone) {
    Start();
    Give("coins", 100);
    Completed("hut");
    TapPlot();
    Ref<EntityBuilder> next = PullOut("hut", true, {-4, 0, -4});
    // Long enough for the first tent to open and vanish while the second site is held. The end of
    // the first must not end this drag.
    RunFor(5);
    WorldTouches::Release();
    EXPECT_TRUE(next->IsSet());
}

TEST_F(ConstructionSite, OnlyTheSiteConcernedSounds) {
    Start();
    // A bystander with the same purchase sound: a second "hammer" in the list would come from it.
    EntityBuilder::CreateStatic(Kind("hall"), {-4, 0, -4}, false);
    Completed("hut");
    TapPlot();
    RunFor(2);
    EXPECT_THAT(sounds, ElementsAre("hammer", "pop_2"));
}

TEST_F(ConstructionSite, WhatABuildingMakesCanBeMadeOnceItStands) {
    EntityKind("sawmill", R"({ "prefab": "world/Standing", "components": { "MAP": { "Size": [2, 2, 2] }, "SHOP": {},
        "JOB": { "RecipeList": [{ "Item": "plank", "Time": 5 }] } } })");
    Start();
    auto canBeMade = [] { return ComponentJobQueue::Instance().IsProduceable(Stack("plank", 1).Data()); };
    EntityBuilder* site = EntityBuilder::CreateStatic(Kind("sawmill"), Plot, true);
    // While only the site stands, the sawmill's recipe doesn't count. Build() puts the building
    // there, and the plank becomes available.
    EXPECT_EQ(canBeMade(), ComponentJobQueue::ProduceableResult::Unavailable);
    site->Build();
    EXPECT_EQ(canBeMade(), ComponentJobQueue::ProduceableResult::Available);
}

TEST_F(ConstructionSite, TheWorkGoesOnWhileTheGameIsClosed) {
    Data("languages/en/test.json", R"({ "hut": "little hut" })");
    Start();
    Buy("hut");
    // 30 of the 100 pass while the game is closed, which leaves 70. The margin of 1 allows for the
    // time that loading takes.
    Restart(30);
    EXPECT_NEAR(Timer(), 70, 1);
    EXPECT_FALSE(Site()->IsComplete());
    EXPECT_EQ(StandingAt(Plot - 0.5f), Site());
    auto messages = Site()->PushMessage();
    ASSERT_EQ(messages.size(), 1u);
    // The message is due exactly when the work ends, and it begins the building's name with a
    // capital.
    EXPECT_EQ(messages[0].TimeLeft, Timer());
    EXPECT_THAT(messages[0].MessageTagArguments, ElementsAre("Little hut"));

    // The hour covers the remaining 70, so there is nothing left to announce. The finished site
    // must then survive another save and still open by a tap.
    Restart(3600);
    Pass(1);
    EXPECT_THAT(Site()->PushMessage(), IsEmpty());
    SaveAndReload();
    TapPlot();
    RunFor(1);
    EXPECT_TRUE(Stands("hut"));
    EXPECT_EQ(Count("medal"), 1);
}

TEST_F(ConstructionSite, TheLastOneAllowedKeepsItsTermsOverARestart) {
    // The single pack allows one tower, and the site already is that one. After a restart it must
    // still find its pack, though no further tower could be bought on it. 77 can't be mistaken for
    // the time of 1 that a kind without a pack gets.
    EntityKind("tower",
               R"({ "prefab": "world/Standing", "components": { "MAP": { "Size": [2, 2, 2] }, "SHOP": { "shopPacks": [
        { "level": 3, "maxSelfCount": 1, "Item": { "coins": 1 }, "time": 77 } ] } } })");
    Start();
    Me().SetLevel(3);
    Buy("tower");
    Restart();
    ASSERT_TRUE(Site()->Pack());
    EXPECT_EQ(Site()->Pack()->time, 77);
}

TEST_F(ConstructionSite, OneThatALaterOneOvertakesKeepsItsTermsOverARestart) {
    Start();
    Give("coins", 100);
    Buy("hut");
    // The second hut is bought on the pack with ten medals and finished first. The first one must
    // still bring its single medal, making 11. If its pack were chosen again by the count, there
    // would be 20.
    Buy("hut", true, {-4, 0, -4})->Build();
    ASSERT_EQ(Count("medal"), 10);
    Restart();
    Site()->Build();
    EXPECT_EQ(Count("medal"), 11);
}

TEST_F(ConstructionSite, TheFinishingPriceIsPaidOnce) {
    Start();
    Ref<EntityBuilder> site = Completed("hall");
    EXPECT_TRUE(site->GetBubbleNode()->GroupFind("wip"));
    // One plank of the two is there, so the dialog has an extra element in the middle that offers
    // the one missing.
    Give("plank", 1);
    TapPlot();
    ASSERT_EQ(dialog.size(), 3u);
    Item offered = dynamic_cast<GUIController::ButtonVideo&>(*dialog[1]).Item;
    EXPECT_EQ(offered.Id(), ItemId("plank"));
    EXPECT_EQ(offered.Count(), 1);

    // With four planks nothing is missing, and the offer is gone.
    Give("plank", 3);
    TapPlot();
    ASSERT_EQ(dialog.size(), 2u);
    // Pressing twice must pay once: 4 - 2 leaves 2 planks, and 100 - 60 - 5 leaves 35 coins. A
    // later tap is taken but asks for nothing.
    PressComplete();
    PressComplete();
    dialog.clear();
    EXPECT_TRUE(site->OnSelect(true));
    EXPECT_THAT(dialog, IsEmpty());

    // Before the tent has opened.
    Restart();
    // The payment is in the save, so the loaded site finishes without another tap.
    RunFor(1);
    EXPECT_TRUE(Stands("hall"));
    EXPECT_EQ(Count("plank"), 2);
    EXPECT_EQ(Count("coins"), 35);
    EXPECT_EQ(Count("medal"), 1);
    EXPECT_THAT(told, ElementsAre("unpacked", "built"));
}

TEST_F(ConstructionSite, ItBuildsOnceWhateverBecomesOfTheTent) {
    Start();
    Ref<EntityBuilder> site = Completed("hut");
    TapPlot();
    // Takes the tent away in the middle of its opening. The site must not depend on the tent to
    // get built.
    site->ViewObjectDestroy();
    Frames();
    ASSERT_TRUE(Stands("hut"));

    EntityBuilder* second = EntityBuilder::CreateStatic(Kind("bench"), {-4, 0, -4}, false);
    second->Build();
    // The second call must bring no further medal: one for the hut and one for the bench make 2.
    second->Build();
    EXPECT_TRUE(Stands("bench"));
    EXPECT_EQ(Count("medal"), 2);
}

TEST_F(ConstructionSite, AVisitBuildsNothing) {
    Start();
    Completed("hut");
    Me().Save();
    // Two states of the same farm are kept for visiting: complete but untouched, and with its tent
    // already opening.
    ProfileDictionary waiting = Player::GetLastLoadedProfile();
    TapPlot();
    Me().Save();
    ProfileDictionary opening = Player::GetLastLoadedProfile();

    // On a visit neither state may unpack or bring medals, even after a tap. The player's own hut
    // finishes once, after the first return, so the count is 1 in both rounds.
    for (const ProfileDictionary& host : {opening, waiting}) {
        double medals = Count("medal");
        VisitFriend(host);
        TapPlot();
        RunFor(5);
        EXPECT_TRUE(Site());
        EXPECT_EQ(Count("medal"), medals);
        ReturnHome();
        RunFor(1);
        EXPECT_TRUE(Stands("hut"));
        EXPECT_EQ(Count("medal"), 1);
    }
}

TEST_F(ConstructionSite, APackedBuildingComesBackWithItsStateAlsoAfterSaves) {
    Start();
    EntityBase& old = Create("hut", {-4, 0, -4});
    // The three planks are the state that has to come back with the hut.
    old.GetData<ComponentJobQueueData>()->SetDrop({Stack("plank", 3)});
    JsonObject record = old.Serialize();
    old.Destroy();

    // Placed off the grid on purpose, at 4.2 and 3.7: the finished hut must stand at Plot exactly.
    EntityBuilder* site = EntityBuilder::CreateStatic(Kind("hut"), Plot + Vector3(0.2f, 0, -0.3f), true);
    EXPECT_TRUE(site->IsComplete());
    // The site carries the old building's record until it is unpacked, so the record has to pass
    // through several saves unharmed.
    site->SetJSONData(record);
    EXPECT_THAT(told, IsEmpty());
    Me().Save();
    SaveAndReload();
    SaveAndReload();

    TapPlot();
    RunFor(1);
    ASSERT_TRUE(Stands("hut"));
    EXPECT_EQ(Find("hut").Position(), Plot);
    ASSERT_EQ(Find("hut").GetData<ComponentJobQueueData>()->DropCount(), 1u);
    EXPECT_EQ(Count("coins"), 100);
}

TEST_F(ConstructionSite, AKindWithoutAPackIsBuiltAllTheSame) {
    Building("ruin", R"("Size": [2, 2, 2])");
    Start();
    // A kind with no pack gets one with a time of 1, so code that reads Pack() still finds
    // something.
    EXPECT_EQ(EntityBuilder::CreateStatic(Kind("ruin"), {-4, 0, -4}, false)->Pack()->time, 1);
    Site()->Destroy();

    Buy("ruin");
    EXPECT_TRUE(Stands("ruin"));
    // Two sites of the kind were made, yet each error is expected once.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Object ruin does not have a shop pack"),
                                          testing::HasSubstr("ShopPack for ruin is Null. No other pack found")));
}

TEST_F(ConstructionSite, ASiteWaitsUnseenUntilItsKindIsBack) {
    Start();
    Buy("hut");
    // Puts another kind's id into the saved site and loads the result.
    auto loadWithKind = [](int id) {
        JsonObject section = SavedSection("en");
        section.GetArray("e")[0].AsObject().Set("bld", id);
        LoadEntities(section.ToJson());
    };
    // No kind has this id, so no site may appear. With the right id it is back, and its whole time
    // with it.
    loadWithKind(29'999);
    EXPECT_TRUE(Entities().GetEntities().empty());

    loadWithKind(Kind("hut").id);
    ASSERT_TRUE(Site());
    EXPECT_EQ(Timer(), 100);
}

TEST_F(ConstructionSite, WithoutAKindForSitesThereIsNone) {
    // Hides the data of the sites' own kind. A purchase then gives an empty Ref and one logged
    // error.
    HideData("tables/entities/construction");
    Start();
    EXPECT_FALSE(Buy("hut"));
    EXPECT_TRUE(TookOneError("Can't find object with EntityBuilder behaviour"));
}

}
