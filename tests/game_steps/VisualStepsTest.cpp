/*
 * Checks the steps that change what is seen: animations, visibility, materials and effects. Try
 * puts the steps between two pauses and gives them their targets, so the first step under test has
 * the index 1. Targets that are null or lack the needed part have to be passed over. An entity
 * that is hidden by force is held by its script, and such holds of several scripts add up until
 * each has been lifted or its script has ended.
 */
#include "ScriptTest.h"
#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Pool.h"

namespace {

class VisualSteps : public ScriptTest {
protected:
    static std::string SetVisible(bool visible, bool forced) {
        return Format(R"("tutorialActonVisibility": { "IsVisible": {0}, "Forced": {1} })", visible ? "true" : "false",
                      forced ? "true" : "false");
    }
    // "wave" goes round in two seconds.
    Animator& AddDoll(SceneObject* parent, bool isActive) {
        return *BuildUnder(parent, Format(R"({ "name": "doll", "active": {0}, "animator": { "controller": {
            "parameters": { "on": false, "size": 0.0, "hit": "trigger" },
            "states": { "idle": null, "wave": { "clip": { "loop": true, "length": 2, "tracks": {} } } } } } })",
                                          isActive ? "true" : "false"))
                    .GetComponent<Animator>();
    }
};

TEST_F(VisualSteps, StepsDriveTheFirstShownAnimatorOfEachTarget) {
    // The inactive doll comes first below A, so a search that didn't check for it would drive the
    // wrong one.
    Animator &hidden = AddDoll(a->ViewGameObject(), false), &first = AddDoll(a->ViewGameObject(), true),
             &other = AddDoll(nullptr, true);
    // The state "lost" doesn't exist, so that step must leave "wave" playing.
    Try({Action("PlayAnim", R"("AnimationName": "wave")"), Action("PlayAnim", R"("AnimationName": "lost")"),
         Action("PlayAnim", R"("AnimationName": "on", "UsageMode": "Bool")"),
         Action("PlayAnim", R"("AnimationName": "hit", "UsageMode": "Trigger")"),
         Action("PlayAnim", R"("AnimationName": "size", "UsageMode": "Float", "Value": 0.5)"),
         Action("SetAnimSpeed", R"("Speed": 3)"), Action("BlockAnim", R"("IsEnabled": false)")},
        {nullptr, b, a}, {nullptr, &other.GetObject()});
    EXPECT_TRUE(IsThrough());
    for (const Animator* animator : {&first, &other}) {
        EXPECT_TRUE(animator->CurrentState().IsName("wave") && animator->GetBool("on") && animator->GetBool("hit"));
        EXPECT_EQ(animator->GetFloat("size"), 0.5f);
        EXPECT_TRUE(animator->Speed() == 3 && !animator->IsEnabled());
    }
    EXPECT_TRUE(hidden.Speed() == 1 && hidden.IsEnabled());
    EXPECT_EQ(StepAt(2).GetName(), "PlayAnim: lost");
    EXPECT_EQ(StepAt(6).GetName(), "SetAnimSpeed: 3");
    EXPECT_EQ(StepAt(7).GetName(), "AllowAnim: False");
}

TEST_F(VisualSteps, AWaitLastsForTheRestOfTheRoundAndOnlyForItsOwnTurn) {
    const std::string wait = Action("WaitForAnim", R"("Offset": 0.5)");
    Animator& doll = AddDoll(b->ViewGameObject(), true);
    // 3.25 is a quarter into the fourth round. Of its two seconds 1.5 are left, and with the
    // Offset of 0.5 the wait takes 2 seconds, between the 1.9 and the 2.1 that are tried.
    auto restart = [&] { doll.Play("wave", 0, 3.25f); };
    restart();
    Try({wait}, {a, b});
    RunFor(1.9);
    EXPECT_FALSE(IsThrough());
    RunFor(0.2);
    EXPECT_TRUE(IsThrough());

    script->StateChange(&StepAt(1));
    RunFor(1);
    restart();
    // The earlier turn would have ended about 0.9 seconds from now; the new one has to last its
    // full 2 seconds.
    script->StateChange(&StepAt(1));
    RunFor(1.9);
    EXPECT_FALSE(IsThrough());
    RunFor(0.2);
    EXPECT_TRUE(IsThrough());
    // A has no animator, so there is nothing to wait for.
    Try({wait}, {a});
    EXPECT_TRUE(IsThrough());
}

TEST_F(VisualSteps, AnEntityIsSeenAgainOnlyWhenNoScriptHoldsItHidden) {
    auto isSeen = [](const EntityBase& entity) { return entity.ViewObject() != nullptr; };
    Try({SetVisible(false, false)}, {a, b});
    EXPECT_FALSE(isSeen(*a) || isSeen(*b));
    // Without force the view is only removed, and whoever creates it again succeeds.
    a->ViewObjectCreate();
    Try({SetVisible(true, false)}, {b});
    EXPECT_TRUE(isSeen(*a) && isSeen(*b));

    Try({SetVisible(false, true)}, {a, b});
    // Try replaces script, so the first one is kept here to be ended later.
    const Ref<Tutorial> first = script;
    a->ViewObjectCreate();
    EXPECT_FALSE(isSeen(*a));
    // The step without force doesn't lift a hold, and the last one lifts only that of its own
    // script.
    Try({SetVisible(false, true), Pause, SetVisible(true, false), Pause, SetVisible(true, true)}, {a});
    GoOn();
    EXPECT_FALSE(isSeen(*a));
    GoOn();
    EXPECT_FALSE(isSeen(*a)) << "The first one still holds it";
    first->Break();
    EXPECT_TRUE(isSeen(*a) && isSeen(*b));

    // Stop and Destroy have to give the entity back just as Break does.
    for (void (Tutorial::*end)() : {&Tutorial::Stop, &Tutorial::Destroy}) {
        Try({SetVisible(false, true)}, {a});
        (*script.*end)();
        EXPECT_TRUE(isSeen(*a));
    }
    Try({SetVisible(false, true)}, {a});
    // A hold isn't part of the savegame: after loading, the hut is seen.
    SaveAndReload();
    EXPECT_TRUE(isSeen(Find("hut")));
    Try({SetVisible(false, true)}, {&Find("hut")});
    // The scene goes with it, and nothing may be shown in that.
}

TEST_F(VisualSteps, EveryPictureOfTheTargetsGetsTheMaterial) {
    // The picture is switched off, but it has to get the material as well.
    SceneObject& sign = Build(R"({ "children": [{ "active": false, "parts": ["SpriteRenderer"] }] })");
    Try({Action("SwapMaterials", R"("Material": "Grey")")}, {a}, {&sign});
    for (SceneObject* object : {a->ViewGameObject(), &sign})
        for (auto* picture : object->GetComponentsBelow<SpriteRenderer>(true))
            EXPECT_EQ(picture->SharedMaterial().shader, Shader::Grey);
}

TEST_F(VisualSteps, AnEffectPlaysInTheMiddleOfTheFirstTargetOrAtAPoint) {
    SceneObject& sign = Build(R"({ "position": [1, 2, 3] })");
    auto shown = [] {
        const SceneObject* found = nullptr;
        for (const SceneObject* effect : Pool::Get("particles").GetObject().Children())
            if (effect->IsActive()) found = effect;
        return found;
    };
    struct Case {
        TargetList targets;
        UITargetList objects;
        std::string members;
        std::optional<Vector3> place;
    };
    // Entities come before UI targets. C stands at (-1, 0, 8) and its middle is 2 higher, hence
    // (-1, 2, 8). With nothing to play at, no effect appears.
    for (const Case& each : {Case{{}, {}, "", {}},
                             {{nullptr, c}, {&sign}, R"("ChangeScale": true, "Scale": [2, 2, 2])", Vector3(-1, 2, 8)},
                             {{}, {nullptr, &sign}, "", Vector3(1, 2, 3)},
                             {{c}, {}, R"("atTarget": false, "position": [5, 0, 5])", Vector3(5, 0, 5)}}) {
        Try({Action("PlayEffect", each.members)}, each.targets, each.objects);
        EXPECT_TRUE(IsThrough());
        const SceneObject* effect = shown();
        ASSERT_EQ(effect != nullptr, each.place.has_value());
        if (!effect) continue;
        EXPECT_TRUE(SamePosition(effect->Position(), *each.place));
        // Only the second case has exactly one object, and it alone sets a scale. Effects come
        // from a pool, so the next must not keep the 2.
        EXPECT_EQ(effect->LocalScale().x, each.objects.size() == 1 ? 2 : 1);
        // The effect lasts about 4 seconds: it is still there after 3.9 and gone after 4.1.
        RunFor(3.9);
        EXPECT_TRUE(shown());
        RunFor(0.2);
        EXPECT_FALSE(shown());
    }
}

}
