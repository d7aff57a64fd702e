/*
 * Plays through the life of a citizen: walking to buildings, greeting at doors, going inside,
 * carrying an order with its bubble, and being saved. The fixture defines the kinds and starts a
 * small town; the tests place buildings at known spots, create citizens and let time run until a
 * state is reached. Orders live in the book and in the citizen at once, and CurrentCustomers lists
 * who holds one, so many tests compare the three. A citizen inside a building has no view object,
 * and that is how the tests tell inside from outside. Ends of orders and citizens are collected in
 * story.
 */
#include "camera/bubbles/BubbleNode.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/scene/Pool.h"
#include "support/TownsfolkTest.h"
#include "town/units/UnitAppearance.h"

using testing::ElementsAre;

class SettledCitizen : public EntityCitizen {
    OBJECT(SettledCitizen, EntityCitizen)
    void Init() override { Base::Init(), SetTemporary(false); }
};
FIELDS(SettledCitizen)

namespace {

// Outside the fixture, because the events take their listeners as template arguments and these are
// plain functions without an object.
std::vector<std::string> story;
void NoteEnd(EntityNPC&, const SharedOrder&, bool completed) { story.push_back(completed ? "filled" : "rejected"); }
void NoteDestroy() { story.push_back("destroyed"); }

class Citizens : public TownsfolkTest {
protected:
    Citizens() {
        // The kinds have to be known before the town starts. "mute" has no generators and so can
        // never get an order.
        Citizen("settler", "SettledCitizen");
        Character("mute", R"("is": "EntityCitizen", "generators": [])");
        StartTown();
        EntityNPC::OnGlobalQuestComplete.Add<&NoteEnd>();
        EntityNPC::OnNPCDestroy.Add<&NoteDestroy>();
    }

    static size_t Holders() { return EntityCitizen::CurrentCustomers.size(); }
    static bool GoesInside(EntityCitizen& citizen) {
        return RunUntil([&] { return !citizen.ViewObject(); }, 20);
    }
    static bool ComesOut(EntityCitizen& citizen) {
        return RunUntil([&] { return citizen.ViewObject(); }, 20.1);
    }
    static bool Rejoices(EntityCitizen& citizen) {
        // Joy comes in two variants, and either will do.
        int32_t state = citizen.GetUnit()->Appearance()->Animator->CurrentState().shortNameHash;
        return state == NameHash("Joy1") || state == NameHash("Joy2");
    }
};

}

TEST_F(Citizens, WithAnOrderHeShowsItAndGreetsAtEachDoorButStaysOutside) {
    Create("hut", {6, 0, 0});
    Create("shed", {-6, 0, 0});
    Create("rock", {0, 0, 6});
    EntityCitizen& ann = Ann();
    EXPECT_TRUE(ann.IsWaitingForQuest());
    EXPECT_THAT(Book().ActiveQuests(), ElementsAre(ann.Quest()));
    EXPECT_EQ(BubbleOver(ann), &Sprite::Get("apple"));
    ann.StopMoving();
    RunFor(3.8);
    EXPECT_FALSE(BubbleOver(ann));
    ann.StateReset();
    EXPECT_EQ(ann.CurrentEntityState(), EntityState::QUEST);

    std::set<std::string> visited;
    for (int walk = 0; walk < 12; ++walk) {
        ASSERT_TRUE(RunUntil([&] { return ann.Target(); }, 30));
        // Held from here on, because Target is null again as soon as the walk ends.
        EntityBase& target = *ann.Target();
        ASSERT_TRUE(RunUntil([&] { return !ann.Target(); }));
        ASSERT_TRUE(ann.ViewObject() && BubbleOver(ann));
        Vector3 offset = glm::abs(ann.Position() - target.Position());
        // The hut's door lies 1.5 before its centre, so at 6 one waits at 4.5. The shed is greeted
        // anywhere on the edge of a rectangle that reaches 2.5 and 1.5 from its centre: an offset
        // of 2.5 and 1 gives max(0, -0.5) = 0.
        if (target.Name() == "hut") EXPECT_LT(Distance(ann, {4.5, 0, 0}), 0.3);
        else EXPECT_NEAR(std::max(offset.x - 2.5, offset.z - 1.5), 0, 0.3);
        visited.insert(target.Name());
    }
    // Twelve walks reach both buildings but never the rock. A set is sorted, hence the order.
    EXPECT_THAT(visited, ElementsAre("hut", "shed"));
}

TEST_F(Citizens, WhereSomebodyGreetsTheNextDoesNotGo) {
    Create("hut", {6, 0, 0});
    EntityCitizen& ann = Ann();
    ASSERT_TRUE(RunUntil([&] { return !ann.Target(); }));
    EntityBase& shed = Create("shed", {-6, 0, 0});
    // Repeated, because a single walk to the shed could be chance.
    for (int i = 0; i < 8; ++i) {
        EntityCitizen& next = Ann({0, 0, 6});
        EXPECT_EQ(next.Target(), &shed);
        next.Destroy();
    }
}

TEST_F(Citizens, ABubbleThatSaysTheSameAgainOnlyStaysLonger) {
    EntityCitizen& ann = Ann();
    ann.StopMoving();
    // The Ref becomes empty when this very group goes, so it tells a prolonged bubble from a new
    // one that replaced it.
    const Ref<BubbleGroup> shown = ann.GetBubbleNode()->GroupGetActive();
    RunFor(2);
    EntityNPC::OnQuestRemind(ann, ann.Quest());
    // 4.5 seconds after the start the bubble would be gone without the reminder, which came at 2.
    // At 6 it has gone.
    RunFor(2.5);
    EXPECT_TRUE(shown && BubbleOver(ann));
    RunFor(1.5);
    EXPECT_FALSE(shown || BubbleOver(ann));
    EntityNPC::OnQuestRemind(ann, ann.Quest());
    EXPECT_TRUE(BubbleOver(ann));
}

TEST_F(Citizens, HisWishIsSeenForAMomentWhenHeSetsOut) {
    // Far enough away that the walk outlasts the bubble.
    Create("hut", {30, 0, 0});
    EntityCitizen& ann = Ann();
    EXPECT_TRUE(ann.GetUnit()->IsMoving() && BubbleOver(ann));
    RunFor(4);
    EXPECT_TRUE(ann.GetUnit()->IsMoving());
    EXPECT_FALSE(BubbleOver(ann));
}

TEST_F(Citizens, WithoutOneHeGoesInByTheDoorAndComesOutInAViewThatKeepsNothing) {
    EntityBase& hut = Create("hut", {0, 0, 0});
    EntityCitizen& ann = IdleAnn({5, 0, 0});
    // Kept apart from the citizen, who gives the unit back to the pool when he goes inside.
    Ref<TownUnit> unit = dynamic_cast<TownUnit*>(ann.GetUnit());
    // Changed on purpose: the next user of the pooled unit must find the usual 3 again.
    unit->Speed = 4;
    ASSERT_TRUE(GoesInside(ann));
    EXPECT_LT(Distance(ann, {-0.5, 0, 0}), 0.25);
    EXPECT_FALSE(ann.GetUnit());
    EXPECT_EQ(unit->GetObject().Parent(), &Pool::Find("Mobs")->GetObject());

    // Another takes the view meanwhile, and ends with a bubble over it.
    EntityCitizen& other = Ann({8, 0, 8});
    ASSERT_EQ(other.GetUnit(), unit);
    EXPECT_EQ(unit->Speed, 3);
    ASSERT_TRUE(BubbleOver(other));
    // Leaves the unit in a state that would hold up its next user: no navigation, a long pause and
    // a bubble.
    unit->MoveAroundWithNavigator = false;
    unit->Pause(100);
    other.Destroy();

    // Moved while he is inside, so he has to come out at the door's new place, 1.5 before the new
    // centre.
    hut.SetViewObjectPosition({0, 0, 6});
    RunFor(8.8);
    EXPECT_FALSE(ann.ViewObject());
    ASSERT_TRUE(ComesOut(ann));
    ASSERT_EQ(ann.GetUnit(), unit);
    EXPECT_LT(Distance(ann, {-1.5, 0, 6}), 0.1);
    EXPECT_FALSE(BubbleOver(ann) || unit->IsPaused() || !unit->MoveAroundWithNavigator);
    // The view must also be tied to the map and clickable again after its time in the pool.
    ASSERT_TRUE(MapOf(ann).GetMapObject());
    EXPECT_TRUE(ViewOf(ann).Collider()->IsEnabled());
    EXPECT_EQ(ann.ViewGameObject()->GetLayer(), Layer::Clicker);
}

TEST_F(Citizens, WhoIsShownToThePlayerComesOutByTheDoor) {
    Create("hut", {0, 0, 0});
    EntityCitizen& ann = IdleAnn({-3, 0, 0});
    ASSERT_TRUE(GoesInside(ann));
    ASSERT_TRUE(ann.ViewObjectCreate());
    // Asking for his view early puts him before the door, not at the spot inside where he
    // vanished.
    EXPECT_LT(Distance(ann, {-1.5, 0, 0}), 0.1);
}

TEST_F(Citizens, ADoorThatIsBuiltOverLeadsHimThroughNoNeighbour) {
    EntityBase& hut = Create("hut", {0, 0, 0});
    // Covers the place before the hut's door, which lies at -1.5.
    Create("shed", {-3, 0, 0});
    EntityCitizen& ann = IdleAnn({-8, 0, 0});
    ann.StartMoving(&hut);
    ASSERT_TRUE(RunUntil([&] {
        // Checked at each step of the way, since the end position alone would not show a walk
        // through the shed. HasFailure ends the wait at the first hit.
        EXPECT_FALSE(StandingAt(ann.Position()));
        return !ann.ViewObject() || HasFailure();
    }));
}

TEST_F(Citizens, AConstructionSiteIsNoPlaceToGo) {
    Create("rock", {6, 0, 0}).SetEntityData(&Kind("hut"));
    EXPECT_FALSE(Ann().Target());
}

TEST_F(Citizens, HeTurnsAwayFromWhatIsPickedUpAndLeavesItWhereHeWentIn) {
    EntityBase& hut = Create("hut", {0, 0, 0});
    EntityCitizen& inside = IdleAnn({-3, 0, 0});
    ASSERT_TRUE(GoesInside(inside));
    EntityBase& shed = Create("shed", {-20, 0, -20});
    EntityCitizen& coming = IdleAnn({20, 0, 20});
    coming.StartMoving(&hut);

    // The hut is lifted with one citizen inside and one on the way. The latter turns to the shed
    // at once, without losing his view.
    Carry(hut, {2, 0, -4});
    EXPECT_EQ(coming.Target(), &shed);
    EXPECT_TRUE(coming.ViewObject() && coming.GetUnit()->IsMoving());
    ASSERT_TRUE(ComesOut(inside));
    // Half a unit before the old centre is where he went in; the hut's new place must not drag him
    // along.
    EXPECT_LT(Distance(inside, {-0.5, 0, 0}), 0.3);
    EXPECT_EQ(inside.Target(), &shed);
}

TEST_F(Citizens, WithNowhereToGoHeWandersAndARefusedWalkIsTriedAgain) {
    // A building that is gone must not remain as a goal.
    Create("hut", {9, 0, 9}).Destroy();
    EntityCitizen& ann = Ann();
    Create("rock", {5, 0, 5});
    ann.StartMoving(nullptr);
    EXPECT_FALSE(ann.Target());
    RunFor(0.5);
    EXPECT_LT(Distance(ann, {}), 1.5);

    ann.StopMoving();
    // A disabled unit refuses to walk. The citizen keeps his goal and tries again, so he moves
    // soon after it is enabled.
    ann.GetUnit()->SetEnabled(false);
    EntityBase& hut = Create("hut", {9, 0, 9});
    ann.StartMoving();
    RunFor(2.5);
    ann.GetUnit()->SetEnabled(true);
    RunFor(1);
    EXPECT_TRUE(ann.GetUnit()->IsMoving());
    EXPECT_EQ(ann.Target(), &hut);
}

TEST_F(Citizens, AFilledOrderPaysOnceARejectedOneLeavesTheBookAndBothWalkOn) {
    Create("hut", {20, 0, 20});
    EntityCitizen &served = Ann({-20, 0, -20}), &refused = Ann({-20, 0, -18});
    SharedOrder filled = served.Quest(), dropped = refused.Quest();
    served.StopMoving();
    refused.StopMoving();

    EXPECT_TRUE(served.TryCompleteQuest() && refused.TryRejectQuest());
    // The second answer to the same order must fail, or it would be paid twice.
    EXPECT_FALSE(served.TryCompleteQuest() || refused.TryRejectQuest());
    EXPECT_THAT(story, ElementsAre("filled", "rejected"));
    EXPECT_EQ(Count("pip"), 7);
    EXPECT_TRUE(Book().ActiveQuests().empty() && Book().QuestIsComplete(filled) && !Book().QuestIsComplete(dropped));
    RunFor(0.8);
    EXPECT_EQ(BubbleOver(served), &Sprite::Get("bubble_smile"));
    EXPECT_FALSE(BubbleOver(refused));
    // The one who was served walks on at once with a smile; the refused one first stands and plays
    // his joy, and sets out later.
    EXPECT_TRUE(served.GetUnit()->IsMoving() && !Rejoices(served));
    EXPECT_TRUE(!refused.GetUnit()->IsMoving() && Rejoices(refused));
    RunFor(4.4);
    EXPECT_TRUE(refused.GetUnit()->IsMoving());
    EXPECT_FALSE(BubbleOver(served));

    // 5.2 seconds have passed since both orders ended. The first new one comes between 28.7 and
    // 31.2 and the second between 58.7 and 61.2, so about one every 30 seconds.
    for (size_t holders : {1u, 2u}) {
        RunFor(holders == 1 ? 23.5 : 27.5);
        EXPECT_EQ(Holders(), holders - 1);
        RunFor(2.5);
        EXPECT_EQ(Holders(), holders);
    }
}

TEST_F(Citizens, AnOrderEndsOnceWhateverThoseDoWhoHearOfIt) {
    // Static, because the listener below has to be a lambda without captures to serve as a
    // template argument.
    static Ref<EntityCitizen> ann;
    static std::function<void()> answer;
    Book().OnQuestComplete.Add<+[] { answer(); }>();
    // The number is how many orders are left afterwards: a second completion or the destruction
    // leaves none, while GiveQuest with null hands out a new one from inside the event.
    const std::pair<std::function<void()>, size_t> cases[] = {
        {[] { ann->TryCompleteQuest(); }, 0}, {[] { ann->Destroy(); }, 0}, {[] { ann->GiveQuest(nullptr); }, 1}};
    for (const auto& [what, ordersLeft] : cases) {
        ann = &Ann();
        answer = what;
        SharedOrder order = ann->Quest();
        double before = Count("pip");
        ann->TryCompleteQuest();
        // Paid once, whatever the listener did in the middle of the completion.
        EXPECT_EQ(Count("pip"), before + 7);
        EXPECT_TRUE(Book().QuestIsComplete(order));
        EXPECT_EQ(Book().ActiveQuests().size(), ordersLeft);
        EXPECT_EQ(Holders(), ordersLeft);
    }
}

TEST_F(Citizens, OverdueOrdersComeOneAFrameUpToSix) {
    std::vector<EntityCitizen*> all;
    for (int i = 0; i < 8; ++i) all.push_back(&Ann({i * 2, 0, 0}));
    EXPECT_EQ(Holders(), 6u);
    // Six may hold an order at a time, so the last two get none and cannot take one yet.
    EXPECT_FALSE(all[6]->Quest() || all[7]->CanTakeQuest());
    for (EntityCitizen* citizen : all) citizen->TryRejectQuest();

    // Three are due, and the fourth 20 seconds later.
    Skip(100);
    ASSERT_TRUE(RunUntil([] { return Holders() > 0; }, 1.1));
    // The orders that are due come in successive frames and not all in one; the repeated 3 shows
    // that they then stop.
    for (size_t holders : {1u, 2u, 3u, 3u}) {
        EXPECT_EQ(Holders(), holders);
        Frames();
    }
    RunFor(21);
    EXPECT_EQ(Holders(), 4u);
    // Time for more than thirty orders, but there are two places left.
    Skip(1000);
    RunFor(2);
    EXPECT_EQ(Holders(), 6u);

    // The timer has ended, and counts anew.
    EntityCitizen::CurrentCustomers[0]->TryRejectQuest();
    RunFor(28);
    EXPECT_EQ(Holders(), 5u);
    RunFor(4);
    EXPECT_EQ(Holders(), 6u);

    // The limit of six holds for the timer; an order given directly goes past it.
    EntityCitizen* seventh = *std::ranges::find(all, nullptr, &EntityNPC::Quest);
    seventh->GiveQuest(seventh->MakeQuest());
    EXPECT_EQ(Holders(), 7u);
    EXPECT_EQ(Book().ActiveQuests().size(), 7u);
}

TEST_F(Citizens, IdleOrDestroyedHeGivesUpHisOrder) {
    Create("hut", {20, 0, 20});
    EntityCitizen& ann = Ann();
    ann.StateChange(EntityState::IDLE);
    // Longer than the 30 seconds of the timer, which must pass over an idle citizen.
    RunFor(40);
    EXPECT_FALSE(ann.Quest() || ann.GetUnit()->IsMoving());
    ann.StateReset();
    EXPECT_TRUE(ann.IsWaitingForQuest() && ann.GetUnit()->IsMoving());

    // With no wait the timer would hand him another while he goes.
    Book().QuestWaitTime = "0";
    ann.Destroy(false, false);
    RunFor(6);
    // The first rejection comes from going idle, the second from being destroyed, and it is told
    // before the destruction.
    EXPECT_THAT(story, ElementsAre("rejected", "rejected", "destroyed"));
    EXPECT_TRUE(Book().ActiveQuests().empty());

    EXPECT_FALSE(Create<EntityCitizen>("mute").Quest());
    EXPECT_TRUE(TookOneError("TaskData is null"));
    EXPECT_EQ(Holders(), 0u);
}

TEST_F(Citizens, OnlyADerivedKindIsSavedAndItsOrderWithIt) {
    // She is temporary and must be missing after the load.
    Ann();
    int16_t id = Create<EntityCitizen>("settler").Quest()->ID;
    for (int load = 0; load < 2; ++load) {
        // Loads first within the running game, then after a restart; the order has to keep its ID
        // both times.
        load ? Restart() : SaveAndReload();
        EntityCitizen& settler = Find<EntityCitizen>("settler");
        EXPECT_EQ(Entities().CountOf(&Kind("ann")), 0);
        ASSERT_THAT(Book().ActiveQuests(), ElementsAre(settler.Quest()));
        EXPECT_EQ(settler.Quest()->ID, id);
        EXPECT_EQ(settler.CurrentEntityState(), EntityState::NONE);
    }
    // Taking the town down for a load must not count as rejecting the orders in it.
    EXPECT_EQ(std::ranges::count(story, "rejected"), 0);

    // One without an order asks for one after the load.
    for (std::string_view saved : {"7", "[]", "null"}) {
        LoadEntities(Format(R"({ "e": [{ "eId": 5, "sId": {0}, "qst": {1} }] })", Kind("settler").id, saved));
        EXPECT_THAT(Book().ActiveQuests(), ElementsAre(Find<EntityCitizen>("settler").Quest()));
    }
}

TEST_F(Citizens, OnAFriendsFarmTheyVisitHisBuildingsAndAskForNothing) {
    Create("hut", {6, 0, 0});
    Player& host = VisitFriend();
    EntityBase& shed = Create("shed", {-6, 0, 0});
    EntityBase::Create(&Kind("hut"), {}, 0, PlayerEntities::Current());
    EntityCitizen& ann = Ann();
    ASSERT_EQ(ann.GetPlayer(), &host);
    // The choice is repeated, because either hut could be missed once by chance.
    for (int i = 0; i < 10; ++i) {
        ann.StartMoving(nullptr);
        EXPECT_EQ(ann.Target(), &shed);
    }
    EXPECT_FALSE(ann.Quest());
    // Even an order given by hand shows no bubble here, and it must not count among the holders
    // after the return.
    ann.GiveQuest(Tasks::Get(&host)->AddQuest(ann.MainGenerator()));
    EXPECT_FALSE(BubbleOver(ann));
    ReturnHome();
    EXPECT_EQ(Holders(), 0u);
}
