/*
 * Checks how land shows its state: the overlay, the highlight of one area, decorations, signs,
 * bubbles, crews and the tint of trees. The tests change areas by unlocking, loading or visiting,
 * let frames or seconds pass, and then read meshes, sprites and active objects from the scene. The
 * waits are part of the checks, since meshes follow a change some frames later.
 */
#include "AreaTest.h"

#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Text.h"
#include "presentation/switching/ModeSwitcher.h"
#include "world/areas/visuals/AreaDecorElement.h"
#include "world/areas/visuals/AreaOverlay.h"
#include "world/areas/visuals/AreaPrefabTag.h"
#include "world/areas/visuals/AreaSelection.h"
#include "world/areas/visuals/AreaShadow.h"
#include "world/areas/visuals/ZoneProgressAnimation.h"

class AreaLooks : public AreaTest {
protected:
    void StartWithLooks() { Start({.beside = R"({ "use": "areas/Looks" }, { "use": "services/Bubbles" })"}); }

    // From its western to its eastern end.
    static Vector2 SpanOf(const TiledAreaBase& tiled) {
        const Bounds& box = tiled.GetComponent<MeshRenderer>()->GetMesh().GetBounds();
        return glm::round(Vector2(box.Min().x, box.Max().x));
    }
    // Twelve frames give the mesh time to be built. The returned pointer shares ownership, so a
    // caller that tests the release of a mesh must not keep it.
    static TiledAreaBase::SharedMesh Highlight(int index) {
        AreaManager::ShowHighlight(&At(index));
        Frames(12);
        return AreaSelection::Instance()->ShownMesh();
    }
    static std::string BubbleOver(int index) {
        RunFor(1.2);
        auto bubbles = Bubbles::GetBubbles<BubbleIcon>(&At(index).GetObject());
        return bubbles.empty() ? "" : bubbles[0]->GetSprite()->Name();
    }
    static size_t Crews() { return Scenes::FindAll<ZoneProgressAnimation>().size(); }
    static Color ColorOf(const EntityBase& tree) {
        return tree.ViewGameObject()->GetComponentBelow<SpriteRenderer>()->GetColor();
    }
};

TEST_F(AreaLooks, TheOverlayFollowsABurstOfChangesWithOneNewMesh) {
    StartWithLooks();
    auto& overlay = *Scenes::Find<AreaOverlay>();
    Frames(20);
    EXPECT_EQ(SpanOf(overlay), Vector2(-10, 18));

    At(1).SetUnlocked(true);
    Frames();
    At(7).SetUnlocked(true);
    // Holding the pointers keeps old meshes alive, so a new one cannot reuse an address and be
    // missed in the count. Two means the old mesh and one that covers both unlocks.
    std::set<TiledAreaBase::SharedMesh> meshes;
    for (int frame = 0; frame < 30; ++frame, Frames()) meshes.insert(overlay.ShownMesh());
    EXPECT_EQ(meshes.size(), 2u);
    EXPECT_EQ(SpanOf(overlay), Vector2(-6, 14));

    // Without inversion the overlay lies on the open land, here area 0 alone, and reaches 2
    // further at each end: -14 to -10 becomes -16 to -8.
    overlay.InvertSelection = false;
    overlay.ExpandSelection = 2;
    LoadZones("");
    Frames(20);
    EXPECT_EQ(SpanOf(overlay), Vector2(-16, -8));
}

TEST_F(AreaLooks, TheHighlightKeepsItsLastFiveMeshes) {
    StartWithLooks();
    // Weak pointers keep the test from owning the meshes. built[0] belongs to area 1, so the sixth
    // highlight pushes out that of area 1, and unlocking area 3 drops built[2].
    std::vector<std::weak_ptr<Mesh>> built;
    for (int index = 1; index <= 6; ++index) built.push_back(Highlight(index));
    EXPECT_TRUE(built[0].expired());
    EXPECT_EQ(Highlight(2), built[1].lock());
    EXPECT_EQ(SpanOf(*AreaSelection::Instance()), Vector2(-6, -2));

    At(3).SetUnlocked(true);
    EXPECT_TRUE(built[2].expired());
    EXPECT_FALSE(built[3].expired());
    RunFor(0.5);
    EXPECT_EQ(AreaSelection::Instance()->GetObject().GetComponentsBelow<MeshRenderer>().size(), 1u);
}

TEST_F(AreaLooks, AHiddenHighlightStaysHidden) {
    StartWithLooks();
    std::function<void()> ways[] = {
        [] {
            WorldTouches::Drag({0, 0, -6}, {3, 0, -6});
        },
        [] { At(1).TryUnlock(); },
        [] { SaveAndReload(); },
    };
    WorldTouches::LookAt({0, 0, -6});
    for (int index = 2; const auto& hide : ways) {
        AreaManager::ShowHighlight(&At(index++));
        // Two frames are fewer than the twelve that Highlight waits, so a mesh that still arrives
        // after the hiding would be found.
        Frames(2);
        hide();
        Frames(20);
        EXPECT_FALSE(AreaSelection::Instance()->ShownMesh()) << index;
    }
}

TEST_F(AreaLooks, EachModeOfADecoration) {
    Start({.children = R"({ "areaDecorElement": { "Dependencies": ["#a1", null] } })"});
    auto& decor = *Scenes::Find<AreaDecorElement>(true);
    At(4).SetUnlocked(true);
    // Both open; one open and one openable; both openable; one of two locked ones openable; none openable.
    const std::pair<int, int> pairs[] = {{0, 4}, {0, 1}, {1, 5}, {1, 2}, {2, 7}};
    // One sign for each pair above, in their order, with a plus where the decoration shows. In
    // mode 4, for example, it hides just where both areas are open.
    const std::pair<int, std::string> modes[] = {{0, "--+++"}, {1, "-+++-"}, {2, "+++++"}, {3, "--+++"},
                                                 {4, "-++++"}, {5, "-+++-"}, {6, "--+--"}, {7, "+-+++"}};
    // From mode 2 on the negated mode is tested as well and must show the opposite; 0 and 1 run
    // twice as they are.
    for (const auto& [mode, shown] : modes)
        for (int sign : {1, mode < 2 ? 1 : -1})
            for (size_t i = 0; auto [first, second] : pairs) {
                decor.Mode = AreaDecorElement::ShowMode(mode * sign);
                decor.Dependencies = {&At(first), nullptr, &At(second)};
                decor.Check();
                EXPECT_EQ(decor.GetObject().IsActive(), (shown[i++] == '+') == (sign > 0)) << ToText(decor.Mode) << i;
            }
}

TEST_F(AreaLooks, SignsAndSwitchersFollowTheirArea) {
    Start({.children = R"(
        { "name": "sign", "areaDecorElement": { "Dependencies": ["#a3"], "Mode": "ShowWhenOpenable" } },
        { "modeSwitcher": { "ModeObjects": [{}, {}] }, "modeSwitcherArea": { "Switcher": "#.", "Area": "#a2" } },
        { "parts": ["Text"], "areaPrefabTag": { "price": "#.", "Position": [0.25, 7] } })"});
    auto& tag = *Scenes::Find<AreaPrefabTag>();
    tag.Init(At(3));
    EXPECT_EQ(tag.GetObject().Position(), Vector3(-1, 0, 2));
    EXPECT_EQ(tag.price->GetText(), "10");

    At(2).SetUnlocked(true);
    EXPECT_EQ(tag.price->GetText(), "20");
    EXPECT_EQ(Scenes::Find<ModeSwitcher>()->Mode(), 1);
    // Find without true passes over inactive objects, so it tells whether the sign is shown. Area
    // 3 needs level 5 to be openable.
    EXPECT_FALSE(Scenes::Find<AreaDecorElement>());
    Me().SetLevel(5);
    EXPECT_TRUE(Scenes::Find<AreaDecorElement>());
    At(3).TryUnlock();
    EXPECT_FALSE(Scenes::Find<AreaDecorElement>());
}

TEST_F(AreaLooks, ClockCrewAndShadowsFollowTheFarmThatIsShown) {
    StartWithLooks();
    // The first purchase opens at once and the second runs for 600 seconds, so buying area 4 first
    // puts area 1 on the clock: 300 by the restart and 300 by Pass.
    At(4).TryUnlock();
    At(1).TryUnlock();
    Restart(300);
    EXPECT_EQ(BubbleOver(1), "shared_time");
    EXPECT_EQ(Crews(), 1u);
    EXPECT_EQ(ColorOf(Find("tree")), AreaShadow::ColorShadow);

    VisitFriend({{"zn", R"({"o":[{"i":1}]})"}});
    EXPECT_EQ(BubbleOver(1), "");
    EXPECT_EQ(Crews(), 0u);
    EXPECT_EQ(ColorOf(Find("tree")), Color::White);

    ReturnHome();
    EXPECT_EQ(BubbleOver(1), "shared_time");
    EXPECT_EQ(Crews(), 1u);
    Pass(300);
    // The time is up but the land is not yet taken over, so the crew leaves and the tree stays
    // dark until the second TryUnlock.
    EXPECT_EQ(BubbleOver(1), "shared_area");
    EXPECT_EQ(Crews(), 0u);
    EXPECT_EQ(ColorOf(Find("tree")), AreaShadow::ColorShadow);

    At(1).TryUnlock();
    EXPECT_EQ(BubbleOver(1), "");
    EXPECT_EQ(ColorOf(Find("tree")), Color::White);
}

TEST_F(AreaLooks, ATreeThatIsCarriedOffLockedLandIsBright) {
    Start();
    EntityBase& tree = Create("tree", {-3.5f, 0, -1.5f});
    EXPECT_EQ(ColorOf(tree), AreaShadow::ColorShadow);
    Carry(tree, {-11.5f, 0, -0.5f});
    WorldTouches::Release();
    Map::Instance()->DragAccept(false);
    RunFor(1);
    EXPECT_EQ(ColorOf(tree), Color::White);
}
