/*
 * Puts copies of character prefabs into UI holders and checks which copy each holder gets, how it
 * looks and what it plays. Holders draw on shared copies: Init takes a free one or makes a new
 * one, Deinit gives it back, and hiding a holder lends its copy out too. The tests tell copies
 * apart by address, so getting the same pointer again means reuse.
 */
#include "town/units/MobPrefabPool.h"

#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/BoxCollider.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Group.h"
#include "engine/ui/SpriteFigure.h"
#include "support/GameTest.h"
#include "town/units/TownUnit.h"

namespace {

class Portrait : public GameTest {
protected:
    // Members are further JSON fields of the pool, without outer braces. Each call builds a new
    // holder.
    MobPrefabPool& Holder(std::string_view members = "") {
        return *BuildUi(Format(R"({ "frame": { "size": 400 }, "mobPrefabPool": { {0} } })", members))
                    .GetComponentBelow<MobPrefabPool>();
    }
    static SceneObject* Person() { return Templates::Find("characters/Person"); }
    static SceneObject* Animal() { return Templates::Find("characters/Animal"); }
    static bool Plays(SceneObject* copy, std::string_view state) {
        return copy->GetComponentBelow<Animator>()->CurrentState().IsName(state);
    }
    static Shader ShaderOf(SceneObject* copy) {
        return copy->GetComponentBelow<SpriteRenderer>(true)->SharedMaterial().shader;
    }
};

}

TEST_F(Portrait, HoldersShareHiddenCopiesButNoDeadOnes) {
    MobPrefabPool &first = Holder(), &second = Holder(), &third = Holder();
    // Both are in use at once, so the second holder needs a copy of its own.
    Ref<SceneObject> one = first.Init(Person()), two = second.Init(Person());
    EXPECT_NE(one, two);
    EXPECT_EQ(first.Init(Person()), one);
    EXPECT_EQ(first.Init(nullptr), nullptr);
    EXPECT_EQ(first.CurrentPrefab(), one);

    // The first copy is parked under the third holder, which is why it outlives the first holder
    // below.
    first.Deinit(&third.GetObject());
    second.Deinit();
    EXPECT_EQ(first.Init(Person()), two);
    first.Deinit();
    DestroyNow(&first.GetObject());
    // The other copy was given back in place and died with the first holder, so it must no longer
    // be handed out.
    EXPECT_EQ(second.Init(Person()), one);

    second.Deinit();
    SceneObject& namesake = Build(R"({ "use": "characters/Animal", "name": "Person", "active": false })");
    // Copies are matched by the prefab itself: the same name is not enough.
    EXPECT_NE(second.Init(&namesake), one);
}

TEST_F(Portrait, AHiddenHolderLendsItsCopyPlainAndShowsItsCharacterAgain) {
    MobPrefabPool &first = Holder(R"("prefabDefault": "characters/Animal")"), &second = Holder();
    EXPECT_FALSE(first.CurrentPrefab());
    RunFor(0.2);
    SceneObject* animal = first.CurrentPrefab();
    ASSERT_TRUE(animal);
    SceneObject* person = first.Init(Person());
    first.ReColor(&Material::Of(Shader::Grey));
    // ReColor reaches the character now shown and leaves the earlier one as it was.
    EXPECT_TRUE(ShaderOf(person) == Shader::Grey && ShaderOf(animal) == Shader::Alpha);

    first.GetObject().SetActive(false);
    EXPECT_EQ(second.Init(Person()), person);
    // The grey must not travel with the copy to the next holder.
    EXPECT_EQ(ShaderOf(person), Shader::Alpha);
    second.Deinit();
    first.GetObject().SetActive(true);
    // Shown again, the holder takes its character back without a new Init. This works because the
    // second holder has returned it.
    EXPECT_EQ(first.CurrentPrefab(), person);
}

TEST_F(Portrait, ItPlaysItsFirstAnimationOnceAlsoWhenFilledBeforeItIsShown) {
    SceneObject& window = BuildUi(R"({ "active": false, "frame": { "size": 400 },
        "mobPrefabPool": { "firstAnimation": "Talk", "prefabDefault": "characters/Animal" } })");
    auto& holder = *window.GetComponentBelow<MobPrefabPool>(true);
    SceneObject* copy = holder.Init(Person());
    // The character was set while the window was hidden, so showing it must start the first
    // animation and must not put the default animal in its place.
    window.SetActive(true);
    RunFor(0.5);
    EXPECT_TRUE(Plays(copy, "Talk"));
    RunFor(1);
    EXPECT_TRUE(Plays(copy, "Idle1") || Plays(copy, "Idle2"));
    holder.LoopSingleAnimation("Talk");
    RunFor(5);
    EXPECT_TRUE(Plays(copy, "Talk"));
    // Looping must not allocate in each frame.
    EXPECT_EQ(AllocationsIn([] { RunFor(3); }), 0u);
}

TEST_F(Portrait, AMapCharacterFillsItsHolderFadesWithItAndNeitherWalksNorTakesTaps) {
    OpenWindow({1600, 900});
    MobPrefabPool& holder = Holder();
    auto& group = holder.GetObject().AddComponent<Group>();
    SceneObject* copy = holder.Init(Person());
    // The person is a map character, but its copy must not register as a unit of the town.
    EXPECT_TRUE(TownUnit::Units.empty());
    EXPECT_FALSE(copy->GetComponent<BoxCollider>()->IsEnabled());

    Draw();
    // The first pixel lies above the frame and gives the bare background to compare with; the
    // second is on the blue shirt.
    Color ground = Pixel(800, 200), shirt = Pixel(790, 350);
    EXPECT_GT(shirt.b, shirt.r + 0.3f);
    EXPECT_NE(Pixel(800, 600), ground);
    EXPECT_EQ(Pixel(800, 660), ground);
    group.SetAlpha(0.5f);
    Draw();
    // At half alpha the shirt should lie midway between its own blue and the background's.
    EXPECT_NEAR(Pixel(790, 350).b, (shirt.b + ground.b) / 2, 0.2);
    BuildUi(R"({ "frame": { "size": 500 }, "image": { "color": "#ff0000" } })");
    Draw();
    // Pure red, so a UI element built later covers the character.
    EXPECT_EQ(Pixel(790, 350), Color(1, 0, 0));
}
