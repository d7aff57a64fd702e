/*
 * Checks how a tent is chosen, sized, opened and taken down. The fixture registers tent templates
 * as JSON data, then builds a view from a container and a template list; SetSize puts one template
 * up and fits its parts to the footprint. Opening takes time, so those tests call RunFor before
 * they read what a callback or an animator event left behind.
 */
#include "engine/anim/Animator.h"
#include "engine/ui/Frame.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/construction/TentPrefabController.h"
#include "entities/construction/tent/TentSpawner.h"
#include "support/MapObjectTest.h"

using testing::ElementsAre;

namespace {

// Global because NoteEvent is passed as a template argument and has no object to store into.
std::vector<std::string> events;
void NoteEvent(const std::string& name) { events.push_back(name); }

class Tents : public MapObjectTest {
protected:
    // The numbered templates differ only in side length, so Size().x tells which one stands.
    // "Dressed" has a part for each way of scaling, and a null entry that must do no harm.
    Tents() {
        for (int side : {1, 2, 3, 5})
            Data(Format("templates/tents/{0}.json", side),
                 Format(R"({ "tentPrefabController": { "defaultSize": [{0}, 1, {0}] } })", side));
        Data("templates/tents/Dressed.json", R"({
            "tentPrefabController": { "scalable": "#cloth", "resizable": "#floor", "proportional": ["#flag", null],
                                      "tapes": ["#sign", "#rope"] },
            "children": [ { "name": "floor", "frame": { "size": [1, 1] } }, { "name": "cloth", "children": [
                { "name": "flag" },
                { "name": "sign", "tentTapeViewController": { "fixScale": true } },
                { "name": "rope", "scale": 7, "tentTapeViewController": { "_scalePair": [
                    { "scaleAxis": "Z", "forAxis": "X" }, { "scaleAxis": "Y", "forAxis": "Y" } ] } } ] } ] })");
        Data("templates/tents/Repair.json", R"({ "parts": [ "AnimatorEventReciever",
            { "is": "Animator", "controller": "Tent" },
            { "is": "Tent::TentViewController", "animator": "#", "eventReceiver": "#" } ], "use": "construction/TentSmall",
            "remove": ["TentPrefabController"] })");
    }

    // The argument is the inside of a JSON array, quotes included; an empty one makes a view
    // without templates.
    TentViewController& ViewWith(std::string_view templates) {
        return Build<TentViewController>(Format(R"({ "children": [{ "name": "in" }],
            "tentViewController": { "container": "#in", "tentPrefabs": [{0}] } })",
                                                templates));
    }
    static Vector3 ScaleOf(const TentViewController& view, std::string_view path) {
        return view.GetObject().GetComponentBelow<TentShape>()->GetObject().FindChild(path)->LocalScale();
    }
};

TEST_F(Tents, TheLargestTemplateThatFitsIsPutUp) {
    TentViewController& view = ViewWith(R"("tents/1", "tents/2", "tents/3", "tents/5")");
    // The shorter side decides: 4 by 2 gets the template of side 2. A side of 0.5 counts as 1.
    std::pair<Vector3, float> cases[] = {{{4, 1, 4}, 3}, {{4, 1, 2}, 2}, {{6, 1, 6}, 5}, {{0.5f, 1, 3}, 1}};
    for (auto [footprint, side] : cases) {
        view.SetSize(footprint);
        auto standing = view.GetObject().GetComponentsBelow<TentPrefabController>();
        // Exactly one, since each SetSize has to remove the tent put up before.
        ASSERT_EQ(standing.size(), 1u);
        EXPECT_EQ(standing[0]->Size().x, side);
    }

    TentViewController& large = ViewWith(R"("tents/5", "tents/1")");
    // The footprint is rounded up to 3 by 1. The template of side 5, first in the list, is put up
    // although side 1 is there too, so the order of the list counts.
    large.SetSize({2.2f, 1, 0.4f});
    EXPECT_EQ(large.Size(), Vector3(3, 1, 1));
    EXPECT_EQ(large.GetObject().GetComponentBelow<TentPrefabController>()->Size().x, 5);

    ViewWith("").SetSize({1, 1, 1});
    EXPECT_TRUE(TookOneError("no tent template"));
}

TEST_F(Tents, ItsPartsFollowTheFootprintEachInItsWay) {
    TentViewController& view = ViewWith(R"("tents/Dressed")");
    view.SetSize({2, 6, 4});
    EXPECT_EQ(ScaleOf(view, "cloth"), Vector3(2, 6, 4));
    // The flag gets 3 divided by the cloth's scale: 3 / 2, 3 / 6 and 3 / 4, where 3 lies midway
    // between the sides 2 and 4. That cancels the parent's stretch, leaving the flag 3 on each
    // axis.
    EXPECT_EQ(ScaleOf(view, "cloth/flag"), Vector3(1.5f, 0.5f, 0.75f));
    EXPECT_EQ(ScaleOf(view, "cloth/sign"), Vector3(2.f / 6));
    // The rope's X follows the footprint's Z, 2 / 4, and its Y the height, 2 / 6. No pair names
    // its Z, which keeps the template's 7.
    EXPECT_EQ(ScaleOf(view, "cloth/rope"), Vector3(0.5f, 2.f / 6, 7));
    EXPECT_EQ(view.GetObject().GetComponentBelow<Frame>()->SizeDelta(), Vector2(2, 4));

    // A height of 0 must neither flatten the cloth nor be divided by: the cloth's Y becomes 1 and
    // the rope's Y keeps its 7.
    view.SetSize({2, 0, 4});
    EXPECT_EQ(ScaleOf(view, "cloth"), Vector3(2, 1, 4));
    EXPECT_EQ(ScaleOf(view, "cloth/flag"), Vector3(1.5f, 1, 0.75f));
    EXPECT_EQ(ScaleOf(view, "cloth/sign"), Vector3(0.5f));
    EXPECT_EQ(ScaleOf(view, "cloth/rope"), Vector3(0.5f, 7, 7));
}

TEST_F(Tents, ASiteGetsTheTentOfItsBuildingsBehaviour) {
    Building("hut", R"("Size": [1, 1, 1])");
    EntityKind("construction_site", R"({ "behaviour": "EntityBuilder", "components": { "MAP": {}, "JOB": {} },
        "prefab": { "parts": ["MapObject"], "children": [{ "name": "in" }], "tentViewController": {
            "container": "#in", "tentPrefabs": ["tents/1"], "specTentPrefabs": [
                { "key": "EntityBuilder", "tentPrefab": "tents/3" }, { "key": "EntityBase", "tentPrefab": "tents/5" } ] } } })");
    StartOnMap();
    EntityBuilder* site = EntityBuilder::CreateStatic(Kind("hut"), {}, true);
    // Side 1 would mean the general list, 3 the site's own behaviour and 5 the hut's, so the 5
    // shows whose key is looked up.
    EXPECT_EQ(site->GetViewComponentInChildren<TentPrefabController>()->Size().x, 5);
}

TEST_F(Tents, ARewardComesOnceAndLeavesTheViewStanding) {
    Ref<TentViewController> view = &ViewWith(R"("construction/TentSmall")");
    view->SetSize({1, 1, 1});
    int rewards = 0;
    // A second click, or a plain opening while the first one runs, must not add a reward. There is
    // none after 1.6 and one after 4.6.
    for (int click = 0; click < 2; ++click) view->AnimateOpenReward({view, [&] { ++rewards; }});
    view->AnimateOpen();
    RunFor(1.6);
    EXPECT_EQ(rewards, 0);
    RunFor(3);
    EXPECT_EQ(rewards, 1);
    EXPECT_TRUE(view);
}

TEST_F(Tents, ASpawnerRelaysItsTentsEventsAndTakesDownOnlyThatTent) {
    auto& spawner = Build<Tent::TentSpawner>(R"({ "children": [{ "name": "in" }],
        "parts": [{ "is": "Tent::TentSpawner", "tentContainer": "#in", "tentPrefab": "tents/Repair" }] })");
    spawner.onAnimatorEvent.Add<&NoteEvent>();
    spawner.MakeTent();
    spawner.CompleteTent();
    EXPECT_TRUE(spawner.GetObject().GetComponentBelow<Animator>()->GetBool("isComplete"));
    spawner.FinishTent();
    RunFor(3);
    EXPECT_THAT(events, ElementsAre("OpenTent"));

    spawner.MakeTent();
    RunFor(2);
    // By now 3 + 2 = 5 have run since the first FinishTent, more than the 4.1 in which a tent is
    // gone below. The first tent's removal has therefore left the second standing.
    ASSERT_TRUE(spawner.EventReciever());
    spawner.FinishTent();
    RunFor(4.1);
    EXPECT_FALSE(spawner.EventReciever());
}

}
