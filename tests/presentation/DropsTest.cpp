/*
 * Gains and losses of items are followed from the player's store to what the screen shows: streams
 * of particles that fly to a counter, finds that hop on the ground, and popups. Each test starts a
 * player with a HUD, changes the items or plays a burst directly, and lets frames run. It then
 * compares the counter with the real count, or reads the list of bursts that have begun. The
 * streams come from one pool and share one particle budget, so tests let them run out before they
 * count again.
 */
#include "camera/GameCamera.h"
#include "economy/pricing/Payment.h"
#include "engine/draw/Camera.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Sprite.h"
#include "engine/system/Screen.h"
#include "engine/ui/Image.h"
#include "presentation/drops/DropItemAnimation.h"
#include "support/PlayerTest.h"
#include "support/TestCounters.h"
#include "support/TestInterface.h"
#include "ui/counters/ResourceIndicator.h"
#include "ui/drops/AttractedParticles.h"
#include "ui/drops/ItemDropInterface.h"

using testing::ElementsAre;
using enum DisplayType;

namespace {

using Texts = std::vector<std::string>;
Texts begun;  // the bursts, by template and rule

// A burst without settings is noted as an empty name, so it still counts in the list.
void HearBurst(AttractedParticles& burst) { begun.push_back(burst.Settings() ? burst.Settings()->Name : ""); }

class Drops : public PlayerTest {
protected:
    void Start(std::string_view hud = TestCounters) {
        StartPlayer(R"({ "use": "camera/WorldCamera" }, )" +
                    TestInterface::With(R"({ "use": "windows/ItemDrop" })", hud));
        TestInterface::Settle();
        // The listener comes after the interface has settled, so bursts from the start-up do not
        // get into the list.
        AttractedParticles::OnAnimationBegin.Add<&HearBurst>();
    }
    static void Gain(std::string_view item, double count, DisplayType type = Normal, SceneObject* source = nullptr) {
        Items().AddItem(Stack(item, count), source, ProcessMethod::NoCheck, type);
    }
    static AttractedParticles& Burst() {
        return *Pool::Get("particles").Spawn("drops/Stream")->GetComponent<AttractedParticles>();
    }
    // Gives the first T found below the pool, or null when there is none. With several streams in
    // flight it can't tell which one it returns.
    template <class T> static T* Flying() { return Pool::Get("particles").GetObject().GetComponentBelow<T>(); }
    static ResourceIndicator& Coins() { return WidgetAt<ResourceIndicator>("CoinCounter"); }
    static bool IsPopupOpen() { return ItemDropInterface::Instance()->IsOpened(); }
    static bool Shows(std::string_view item) {
        return IsPopupOpen() && WidgetAt<Image>("ItemDrop/item").GetSprite() == Stack(item, 1).Icon();
    }
};

TEST_F(Drops, EveryChangeThatIsNotHiddenReachesItsCounter) {
    Start();
    for (DisplayType type : {Normal, Popup, DoNotShow, Drop, Message, Fountain}) {
        SCOPED_TRACE(ToText(type));
        Gain("coins", 30, type);
        // The counter runs behind the store while particles fly. 4 s after a gain and 2 s after a
        // loss it must have caught up, with no particle still held in the shared total.
        RunFor(4);
        EXPECT_EQ(Coins().Value(), Count("coins"));
        Items().RemoveItem(ItemId("coins"), 7, nullptr, type);
        RunFor(2);
        EXPECT_EQ(Coins().Value(), Count("coins"));
        EXPECT_EQ(AttractedParticles::TotalParticles(), 0);
    }
    begun.clear();
    Gain("coins", 5, Hidden);
    // A hidden gain is in the store but not on the counter, which stays 5 behind. Neither this
    // gain nor the tiny change of 0.01 after it may start a burst.
    EXPECT_EQ(Coins().Value(), Count("coins") - 5);
    DropAnimator::Instance()->OnItemUpdate(ItemId("coins"), 0.01, nullptr, Normal, false);
    EXPECT_EQ(begun, Texts{});
}

TEST_F(Drops, TheCategoryAndTheRestrictionsDecideAGainsType) {
    ItemKind("crown", "unique");
    ItemKind("prize", "goods", R"("Settings": { "DropEffect": "Fountain" })");
    Start();
    Gain("crown", 1);
    Gain("crown", 1);
    Gain("prize", 1);
    // While clicks are blocked, a popup for plain coins does not open, yet the one for the unique
    // crown does.
    GameCamera::Block(&Me(), GameCamera::Restrictions::Clicks);
    Gain("coins", 1, Popup);
    EXPECT_FALSE(RunUntil(IsPopupOpen, 1));
    Gain("crown", 1, Popup);
    EXPECT_TRUE(RunUntil(IsPopupOpen, 1));
    EXPECT_THAT(begun, ElementsAre("Gain", "Unseen", "Fountain", "Gain", "Popup"));
}

TEST_F(Drops, TheFirstRuleThatAcceptsPlaysAndFurtherLinksJump) {
    Start(
        R"({ "name": "all", "children": [{ "use": "widgets/CoinCounter" }, { "name": "twin", "use": "widgets/Counter" }],
        "dropAnimator": { "DefaultIndicator": "#twin",
        "Links": [{ "Item": "coins", "Indicator": "#CoinCounter" }, { "Item": "coins", "Indicator": "#twin" }], "rules": [
            { "Name": "never", "CountRange": [5, -1] },
            { "Name": "some", "CountRange": [5, 20], "Items": ["coins"], "Prefab": "drops/Stream", "Pooling": "NotPooled" },
            { "Name": "loss", "Mode": "Remove", "Types": ["Normal", "Drop"] } ] } })");
    const DropAnimator& animator = *DropAnimator::Instance();
    // Rules are tried in order, and the range looks at the size without its sign, both ends
    // included. So 5 and -20 coins fit "some", though "loss" would take the -20 as well, while 4.5
    // and 21 fit nothing. The range from 5 to -1 is empty, which lets 5 pass on to the second
    // rule. The last case fails on its type.
    for (auto [item, count, type, name] :
         std::initializer_list<std::tuple<const char*, double, DisplayType, const char*>>{
             {"coins", 5, Popup, "some"},
             {"coins", -20, Normal, "some"},
             {"coins", 4.5, Normal, ""},
             {"coins", 21, Normal, ""},
             {"gems", -5, Drop, "loss"},
             {"gems", -5, Popup, ""}}) {
        const DropAnimator::Settings* rule = animator.GetRule(ItemId(item), count, type);
        EXPECT_EQ(rule ? rule->Name : "", name) << item << " " << count;
    }
    EXPECT_EQ(animator.GetIndicator(ItemId("gems")), &WidgetAt<ResourceIndicator>("twin"));
    // An item without a link falls back to the default indicator, but an id that is out of range
    // gets null.
    EXPECT_FALSE(animator.GetIndicator(-1) || animator.GetIndicator(INT_MAX));

    Gain("coins", 6);
    // The further link jumps to 6 at once, while the first waits for its stream and still reads 0.
    EXPECT_EQ(TextOf("twin/label") + " " + TextOf("CoinCounter/label"), "6 0");
    // The rule says NotPooled, so the copy is destroyed after its flight and does not return to
    // the pool. The Ref turns empty when that happens.
    const Ref<SceneObject> copy = &DropAnimator::PlayParticleEffect(ItemId("coins"), 5, nullptr, Normal)->GameObject();
    RunFor(2);
    EXPECT_EQ(TextOf("CoinCounter/label"), "6");
    EXPECT_FALSE(copy);
}

TEST_F(Drops, StepCallbacksHearOnlyTheirOwnStream) {
    Start();
    int hits = 0, ends = 0;
    Gain("coins", 9);
    // The 9 coins are already flying when this stream of 4 starts, and another follows once it is
    // over. Four hits and one end mean that neither neighbour called these callbacks.
    DropAnimator::PlayParticleEffect(ItemId("coins"), 4, nullptr, &Coins().Target(), Callback<>([&] { ++hits; }),
                                     Callback<>([&] { ++ends; }), true);
    RunFor(3);
    DropAnimator::PlayParticleEffect(ItemId("coins"), 4, nullptr, Fountain);
    RunFor(3);
    EXPECT_EQ(std::pair(hits, ends), std::pair(4, 1));
}

TEST_F(Drops, BurstsShareABudgetAndTellTheirLastHitOnce) {
    Start();
    const SceneObject* end = &Coins().Target();
    // The sign of the amount does not matter, 0.5 is too little for a particle, and 5000 stops at
    // 30. The end must be told once in each case, even with no particles, or a caller would wait
    // forever. Frames of 2 s check that a flight skipped in a few steps still makes the same
    // calls.
    for (auto [amount, particles] : {std::pair(7., 7), {-7, 7}, {0.5, 0}, {5000, 30}})
        for (double frame : {FrameTime, 2.}) {
            int hits = 0, lasts = 0, ends = 0;
            EXPECT_EQ(Burst().Play(nullptr, amount, nullptr, end, {},
                                   Callback<bool>([&](bool last) { ++hits, lasts += last; }),
                                   Callback<>([&] { ++ends; })),
                      particles);
            Frames(200, frame);
            EXPECT_EQ(std::tuple(hits, lasts, ends), std::tuple(particles, int(particles > 0), 1)) << amount;
        }
    for (double amount : {10, 5}) Burst().Play(nullptr, amount, nullptr, end);
    // 10 + 5 particles are in flight, so 15 of the 30 are left for this burst.
    EXPECT_EQ(Burst().Play(nullptr, 5000, nullptr, end), 15);

    for (double amount : {0.5, 3.}) {
        int hits = 0, lasts = 0;
        // With Set, the last particle calls the second callback and not the first, so an amount of
        // 3 gives 2 hits and 1 last. An amount of 0.5 has no particles but must still call the
        // second.
        Burst().Set(nullptr, {1, 0, 1}, amount, Callback<>([&] { ++hits; }), Callback<>([&] { ++lasts; }), {}, 1, -1);
        RunFor(3);
        EXPECT_EQ(std::pair(hits, lasts), std::pair(amount > 1 ? 2 : 0, 1));
    }
}

TEST_F(Drops, AStreamLeavesItsSourceAndFollowsACounterThatMoves) {
    Start();
    SceneObject& source = SceneObject::Create("source");
    source.SetPosition({2, 1, -1});
    for (Vector2Int size : {Vector2Int(1600, 900), Vector2Int(600, 1000)}) {
        Screen::SetSize(size);
        TestInterface::Settle();
        Gain("coins", 1, Normal, &source);
        Frames(1);
        ParticleSystem& system = *Flying<AttractedParticles>()->GetParticleSystem();
        auto seenAt = [&] {
            // Particle positions are local to their system, so they go to the world first and then
            // from interface space to screen pixels. There has to be a particle left to look at.
            const Vector3 place = system.GetObject().ToWorld(system.Particles()[0].position);
            return Vector2(GUISpaces::PositionConvert(place, CoordSpace::UISpace, CoordSpace::ScreenSpace));
        };
        EXPECT_LT(glm::distance(seenAt(), Vector2(Camera::Main()->WorldToScreen(source.Position()))), 1);
        // The counter moves after the stream has left. The landing is compared with its new place,
        // so a target remembered from the start would miss it.
        Coins().GetObject().SetLocalPosition({-200, 100, 0});
        Frames(30);
        EXPECT_EQ(AllocationsIn([] { Frames(10); }), 0u);
        Vector2 last;
        // The last place is taken before each frame, since the particle is gone after the one in
        // which it lands.
        for (; system.ParticleCount() > 0; Frames(1)) last = seenAt();
        EXPECT_LT(glm::distance(last, CenterOf("CoinCounter/icon")), 1);
        RunFor(1);
    }
}

TEST_F(Drops, ABurstThatIsCutShortEndsItsCountersAnimation) {
    Start();
    const std::function<void(AttractedParticles&)> cuts[] = {
        [](auto& burst) { burst.GetObject().SetActive(false); }, [](auto& burst) { burst.Despawn(); },
        [](auto& burst) { burst.Play(nullptr, 0, nullptr, nullptr); }};
    // Hiding, despawning and playing anew with nothing each cut a stream in flight. The counter
    // must show the full count and the budget must be free right after the cut, before another
    // frame runs.
    for (const auto& cut : cuts) {
        Gain("coins", 10);
        Frames(10);
        cut(*Flying<AttractedParticles>());
        EXPECT_EQ(Coins().Value(), Count("coins"));
        EXPECT_EQ(AttractedParticles::TotalParticles(), 0);
        RunFor(1);
        EXPECT_FALSE(Flying<AttractedParticles>());
    }
}

TEST_F(Drops, ARareFindHopsOnTheGroundAndThenFliesInParts) {
    Start();
    Tap({800, 450});
    // One unit hops at scale 1 and flies as one stream, 3 are smaller and fly as three, and 45 are
    // larger but stop at five streams. At 0.4 s the hop is stretched to 1.2 times its scale, and
    // no stream may begin until it is back near the ground.
    for (auto [amount, scale, streams] : {std::tuple(1., 1.f, 1u), {3, 0.7f, 3}, {45, 2, 5}}) {
        begun.clear();
        Gain("timber", amount, Drop);
        SceneObject& hop = Flying<DropItemAnimation>()->GetObject();
        RunFor(0.4);
        EXPECT_NEAR(hop.LocalScale().x, 1.2f * scale, 0.01);
        EXPECT_GT(hop.Position().y, 0.4);
        EXPECT_EQ(begun, Texts{});
        ASSERT_TRUE(RunUntil([] { return !begun.empty(); }, 3));
        EXPECT_NEAR(hop.Position().y, 0, 0.3);
        RunFor(3);
        EXPECT_EQ(begun, Texts(streams, "Gain"));
        // The label must reach the whole count, so the parts together have to add up to the amount
        // gained.
        EXPECT_EQ(TextOf("storages/label"), Format("{0} / 100", Count("timber")));
        EXPECT_FALSE(Flying<DropItemAnimation>());
    }
}

TEST_F(Drops, PopupsTakeTurnsAndEachHasItsOwnTime) {
    Start();
    for (const char* item : {"bread", "wheat", "bread", "milk"}) Gain(item, 1, Popup);
    ASSERT_TRUE(RunUntil([] { return Shows("bread"); }));
    // Bread is tapped away after 2 s, and wheat must still be there 2.8 s after it appeared, so
    // its time starts with its own showing. The second bread gets no turn of its own: milk follows
    // wheat, and nothing follows milk.
    RunFor(2);
    TapWidget("ItemDrop/item");
    ASSERT_TRUE(RunUntil([] { return Shows("wheat"); }, 0.5));
    RunFor(2.8);
    EXPECT_TRUE(Shows("wheat"));
    ASSERT_TRUE(RunUntil([] { return Shows("milk"); }, 0.5));
    RunFor(0.5);
    Tap({200, 200});
    EXPECT_FALSE(RunUntil(IsPopupOpen, 1));

    Gain("bread", 1, Popup);
    // Once the payment flag is set, neither the bread gained just before it nor the milk after it
    // opens a popup within 2 s.
    Payment::SetDidPaid(true);
    Gain("milk", 1, Popup);
    EXPECT_FALSE(RunUntil(IsPopupOpen, 2));
}

}
