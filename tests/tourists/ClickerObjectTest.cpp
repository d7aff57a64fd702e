/*
 * Runs single clicker objects through their life: an appearance during which taps do not count,
 * the wait, the answer to a collect, and then destruction or the return to the pool. Most tests
 * move time in small steps and check the moments between, so they depend on the lengths of the
 * animations. The last one watches two rabbits to see which ground each keeps to.
 */
#include "ClickersTest.h"

#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/BoxCollider.h"
#include "presentation/effects/AudioController.h"
#include "tourists/clickers/ClickerObjectAnimated.h"
#include "town/units/Unit.h"
#include "world/areas/AreaManager.h"

namespace {

std::vector<std::string> heard;
void HearOwn() { heard.push_back("own"); }
void HearAny(ClickerObject&) { heard.push_back("any"); }
void HearSound(std::string_view name, float) { heard.emplace_back(name); }

class ClickerObjects : public ClickersTest {
protected:
    static bool IsIn(const ClickerObject& object, std::string_view state) {
        return object.GetObject().GetComponentBelow<Animator>()->CurrentState().shortNameHash == NameHash(state);
    }
    // The pool may not exist yet, which counts as no puffs.
    static size_t Puffs() {
        const Pool* pool = Pool::Find("particles");
        return pool ? std::ranges::count_if(pool->GetObject().Children(), &SceneObject::IsActive) : 0;
    }
};

TEST_F(ClickerObjects, OneOfNoGroupAppearsIsTappedOnceAndIsDestroyed) {
    StartOnMap();
    // A Ref turns false when its object is destroyed, which the end of the test asks for. The
    // negative x scale must keep its sign through the appearance and the swelling after the tap.
    Ref<ClickerObject> gift = &Build<ClickerObject>(
        R"({ "scale": [-2, 2, 2], "parts": ["BoxCollider", { "is": "ClickerObject", "soundOnCollect": "pop" }] })");
    gift->OnCollectThis.Add<&HearOwn>();
    ClickerObject::OnCollect.Add<&HearAny>();
    AudioController::OnAudioRequested2D.Add<&HearSound>();

    gift->Init();
    // It is still appearing, so this tap must not count.
    gift->OnTap();
    EXPECT_FALSE(gift->GetComponent<BoxCollider>()->IsEnabled());
    RunFor(0.4);
    EXPECT_EQ(gift->GetObject().LocalScale(), Vector3(-2, 2, 2));
    EXPECT_THAT(heard, testing::IsEmpty());

    TapOn(gift->GetObject());
    // A second tap while it leaves must not raise the events again.
    gift->OnTap();
    EXPECT_THAT(heard, testing::ElementsAre("own", "any", "pop"));
    EXPECT_LT(gift->GetObject().LocalScale().x, -2);
    EXPECT_EQ(Puffs(), 0u);
    RunFor(0.7);
    EXPECT_EQ(Puffs(), 1u);
    EXPECT_FALSE(gift->IsClickable());
    RunFor(0.4);
    EXPECT_FALSE(gift);
    EXPECT_THAT(ClickerObject::Existing(), testing::IsEmpty());
}

TEST_F(ClickerObjects, OnAFriendsFarmOnlyWhatIsMeantForVisitorsIsCollected) {
    Start({.temps = Icons(1), .areas = Spawner(1, InBox(1))});
    VisitFriend();
    // The tap leaves the icon waiting and pays nothing, while the object below, marked for other
    // players, can be collected on the same visit.
    CollectOne(1);
    EXPECT_EQ(Waiting(1).size(), 1u);
    EXPECT_EQ(Count("coins"), 0);
    EXPECT_EQ(Outstanding(1), 0);
    EXPECT_TRUE(Build<ClickerObject>(R"({ "clickerObject": { "ClickableForOtherPlayer": true } })").Collect());
}

TEST_F(ClickerObjects, AnAnimatedOneFidgetsAndLeavesAfterItsAnswer) {
    StartOnMap();
    // With both ends of AnimationChangeTimer at 1 the idle animation comes at a known time: the
    // mole rests at 0.9 seconds and looks at 1.2.
    Ref<ClickerObjectAnimated> mole = &Build<ClickerObjectAnimated>(R"({ "use": "clickers/Mole",
        "clickerObjectAnimated": { "IdleAnims": ["Look"], "AnimationChangeTimer": [1, 1], "DestroyTimeout": 2 } })");
    mole->Init();
    EXPECT_TRUE(IsIn(*mole, "Spawn"));
    RunFor(0.9);
    EXPECT_TRUE(IsIn(*mole, "Rest"));
    RunFor(0.3);
    EXPECT_TRUE(IsIn(*mole, "Look"));

    // By code, in the middle of an appearance, whose end must not make it clickable.
    mole->Init();
    mole->Collect();
    RunFor(1.9);
    EXPECT_TRUE(IsIn(*mole, "Click"));
    EXPECT_FALSE(mole->IsClickable());
    // Still there 2.9 seconds after the collect and gone by 3.1, the mole outlives its
    // DestroyTimeout of 2 by about a second. The bare one below sets no timeout and is gone by
    // 1.1.
    RunFor(1);
    EXPECT_TRUE(mole);
    RunFor(0.2);
    EXPECT_FALSE(mole);

    Ref<ClickerObjectAnimated> still = &Build<ClickerObjectAnimated>(R"({ "parts": ["ClickerObjectAnimated"] })");
    still->Collect();
    RunFor(1.1);
    EXPECT_FALSE(still);
}

TEST_F(ClickerObjects, APooledOneComesBackAsNew) {
    Start({.temps = Icons(1), .areas = Spawner(1, InBox(1))});
    ASSERT_TRUE(RunUntil([] { return !Waiting(1).empty(); }));
    ClickerObject& used = *Waiting(1).front();
    auto& picture = *used.GetObject().GetComponentBelow<SpriteRenderer>();
    EXPECT_EQ(picture.GetSprite(), &Sprite::Get("wheat"));
    used.ClickableForOtherPlayer = true;
    used.OnCollectThis.Add<&HearOwn>();
    used.OnTap();
    RunFor(0.15);
    EXPECT_EQ(Puffs(), 1u);

    // The pool must hand out the very object that was just collected, or the checks below would
    // look at the wrong one.
    ASSERT_EQ(Pool::Get("clickers").Spawn("Icon").Get(), &used.GetObject());
    RunFor(0.5);
    EXPECT_EQ(used.GetObject().LocalScale(), Vector3(1));
    EXPECT_TRUE(used.IsClickable() && used.GetComponent<BoxCollider>()->IsEnabled());
    EXPECT_FALSE(picture.GetSprite() || used.Group() || used.Area || used.ClickableForOtherPlayer);
    EXPECT_TRUE(used.OnCollectThis.IsEmpty());
}

TEST_F(ClickerObjects, AnAnimalKeepsToItsBoxOnPublicGroundAndRoamsThePlayersLand) {
    auto rabbits = [](int index) {
        return Format(R"({ "index": {0}, "Clickers": [{ "Object": "clickers/Rabbit" }] },)", index);
    };
    Start({.temps = rabbits(1) + rabbits(2),
           .areas = Spawner(1, InBox(1)) +
                    Spawner(1, R"({ "groupIndex": 2, "Colliders": [{ "center": [-14, 0, 2], "size": 0.5 }] })")});
    Play(3);
    ClickerObject &kept = *Waiting(1).at(0), &free = *Waiting(2).at(0);
    std::set<int> landsOfKept, landsOfFree;
    // The box of group 1 lies inside land 2, so no sample may show another land. The free rabbit
    // starts on land 0 and must have been on 3 too; what it crosses in between does not matter.
    for (int second = 0; second < 180; ++second) {
        Play(1);
        landsOfKept.insert(AreaManager::AreaGet(kept.GetObject().Position()));
        landsOfFree.insert(AreaManager::AreaGet(free.GetObject().Position()));
    }
    EXPECT_EQ(landsOfKept, std::set{2});
    EXPECT_TRUE(landsOfFree.contains(0) && landsOfFree.contains(3));

    // It has to be walking when it is tapped, or staying in place afterwards would prove nothing.
    ASSERT_TRUE(RunUntil([&] { return kept.GetComponent<Unit>()->IsMoving(); }));
    TapOn(kept.GetObject());
    const Vector3 caught = kept.GetObject().Position();
    EXPECT_TRUE(IsIn(kept, "Click"));
    RunFor(1.7);
    EXPECT_EQ(kept.GetObject().Position(), caught);
    EXPECT_TRUE(kept.GetObject().IsActive());
    RunFor(0.4);
    EXPECT_FALSE(kept.GetObject().IsActive());
}

}
