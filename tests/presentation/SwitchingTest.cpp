/*
 * Switches looks by mode or by index and checks what changes, what is put back and what is left
 * alone. Shown writes the active children as a string, which serves most of the tests for
 * switchers. The last two tests deal with the materials by themselves: how an object gets its own
 * one back after a shared one, and how the additive one draws.
 */
#include "engine/anim/Animator.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/switching/GameObjectSwitcher.h"
#include "presentation/switching/Materials.h"
#include "presentation/switching/ModeSwitcher.h"
#include "presentation/tweens/TweenScale.h"
#include "support/GameTest.h"

namespace {

std::string Shown(const SceneObject& parent) {
    std::string names;
    for (SceneObject* child : parent.Children())
        if (child->IsActive()) names += child->Name();
    return names;
}

struct SwitchingTest : GameTest {
    static void Hear(int mode) { heard.push_back(mode); }
    // Shared by all tests of the fixture and never cleared, which works as long as one test alone
    // subscribes Hear.
    static inline std::vector<int> heard;
};

TEST_F(SwitchingTest, AModeListsOnlyWhatDiffersFromTheAuthoredLook) {
    ModeSwitcher& original = Build<ModeSwitcher>(R"({"modeSwitcher": {"ModeObjects": [
        {"ModeName": "Open", "Objects": ["#a"]},
        {"ModeName": "Locked", "Objects": ["#b"], "Sprites": [{"Target": "#a", "Sprite": "spark"}],
         "Colors": [{"Target": "#b", "Color": "#ff0000"}, {"Target": "#b", "Color": "#0000ff"}]}]},
      "children": [{"name": "a", "spriteRenderer": {"sprite": "puff"}},
                   {"name": "b", "frame": {}, "image": {"color": "#00ff00"}}]})");
    ModeSwitcher& switcher = Instantiate(original);
    SceneObject& object = switcher.GetObject();
    auto look = [&] {
        // `true` finds the components on hidden children too. Cutting the colour after seven
        // characters drops the alpha.
        return Format("{0} {1} {2}", Shown(object), object.GetComponentBelow<SpriteRenderer>(true)->GetSprite()->Name(),
                      object.GetComponentBelow<Image>(true)->GetColor().ToText().substr(0, 7));
    };
    switcher.OnSetMode.Add<&Hear>();
    EXPECT_EQ(look(), "ab puff #00ff00");
    EXPECT_TRUE(switcher.SetMode("Locked"));
    // Two entries colour the same target, and the first one wins.
    EXPECT_EQ(look(), "b spark #ff0000");
    // Names must match in case; an unknown one returns false and isn't reported to OnSetMode. The
    // number 5 fits no mode either and changes nothing, yet it is reported.
    EXPECT_FALSE(switcher.SetMode("open"));
    switcher.SetMode(5);
    EXPECT_EQ(look(), "b spark #ff0000");
    EXPECT_TRUE(CallByName(switcher, "SetMode", std::array<CallArgument, 1>{"Open"}));
    // Open lists neither a sprite nor a colour, so both go back to the authored ones, even on the
    // child that is now hidden.
    EXPECT_EQ(look(), "a puff #00ff00");
    EXPECT_EQ(Shown(original.GetObject()), "ab");
    EXPECT_THAT(heard, testing::ElementsAre(1, 5, 0));
}

TEST_F(SwitchingTest, TheSameModeAgainRenewsOnlyTextsAnimatorsAndSoftEvents) {
    Data("languages/en/sample.json", R"({"sample_open": "Open"})");
    ModeSwitcher& switcher = Build<ModeSwitcher>(R"({"text": {}, "tweenScale": {"to": 3, "enabled": false},
      "animator": {"controller": {"parameters": {"on": false}, "states": {"idle": null}}},
      "modeSwitcher": {"ModeObjects": [{"Locale": [{"Target": "#", "Text": "sample_open"}], "Data": [
        {"is": "SwitchTweener", "tweener": "#", "hardSwitch": true},
        {"is": "ModeSwitcherAnimator", "_animator": "#", "controls": [{"name": "on", "value": true}]},
        {"is": "ModeSwitcherEvent", "IsSoft": true, "OnMode": {"method": "SetObjectIndex", "arguments": [1]}}]}]},
      "gameObjectSwitcher": {}, "children": [{"name": "a"}, {"name": "b"}]})");
    SceneObject& object = switcher.GetObject();
    switcher.SetMode(0);
    EXPECT_EQ(object.GetComponent<Text>()->GetText(), "Open");
    EXPECT_TRUE(object.GetComponent<Animator>()->GetBool("on"));
    EXPECT_EQ(Shown(object), "b");
    // Mode 0 counts as already set, so the hard switch of the tweener is left out, while the text,
    // the animator and the soft event are renewed. After ResetMode the same call is a real change
    // and the scale goes to 3.
    EXPECT_EQ(object.LocalScale().x, 1);
    switcher.ResetMode();
    switcher.SetMode(0);
    EXPECT_EQ(object.LocalScale().x, 3);
}

TEST_F(SwitchingTest, AClipSwitchesChildrenOnlyAtItsKeys) {
    auto& switcher = Build<GameObjectSwitcher>(R"({"gameObjectSwitcher": {}, "clipPlayer": {"defaultClip": "flip",
        "clips": {"flip": {"tracks": {"GameObjectSwitcher.objectIndexSerialized": [[0, 150], [1, 600]]}}}},
        "children": [{"name": "a"}, {"name": "b"}, {"name": "c"}]})");
    SceneObject& object = switcher.GetObject();
    RunFor(0.9);
    // The first child is still shown at 0.9 s and the second by 1.1 s, so the index doesn't change
    // half way between the keys.
    EXPECT_EQ(Shown(object), "a");
    RunFor(0.2);
    EXPECT_EQ(Shown(object), "b");

    switcher.SetObjectIndex(7);
    // An index past the last child hides them all.
    EXPECT_EQ(Shown(object), "");
    switcher.SetObjectIndex(2);
    switcher.SetEnabled(false);
    object.Children()[0]->SetActive(true);
    switcher.SetEnabled(true);
    // Enabling applies the index again, which undoes what was shown by hand in the meantime.
    EXPECT_EQ(Shown(object), "c");
}

TEST_F(SwitchingTest, AKeyFindsItsOwnMaterialAgainWhereListsShareTheGreyOne) {
    SceneObject& key = Build("{}");
    Material *ice = Materials::Get(MaterialType::Ice), *grey = Materials::Get(MaterialType::Grayscale);
    EXPECT_EQ(Materials::Get(MaterialType::UISilhuette)->shader, Shader::Silhouette);
    EXPECT_EQ(Materials::Get(MaterialType(15)), nullptr);

    // The grey material is shared, so it can't tell what it replaced. With a key, the swap
    // remembers ice for the way back; without one, the way back leads to the default material.
    EXPECT_EQ(Materials::Swap(key, ice, SpriteMode::Grayscale), grey);
    EXPECT_EQ(Materials::Swap(grey, SpriteMode::Normal), &Material::Default());
    EXPECT_EQ(Materials::Swap(key, grey, SpriteMode::Normal), ice);

    // The way back uses up the entry. A second one finds nothing, returns the material it was
    // given and logs an error.
    EXPECT_EQ(Materials::Swap(key, grey, SpriteMode::Normal), grey) << "the key is forgotten";
    EXPECT_TRUE(TookOneError("Unable to locate swap data"));
}

TEST_F(SwitchingTest, AnAdditiveMaterialBrightensByTheColourAndBlackChangesNothing) {
    OpenWindow({64, 64});
    Build(R"({"tag": "MainCamera", "camera": {"background": "#000000"}, "position": [0, 0, -10]})");
    auto& sprite = Build<SpriteRenderer>(R"({"spriteRenderer": {"sprite": "puff", "size": 8}})");
    // Its own material keeps the colour from reaching other users of the shared one. Later only
    // the shader is exchanged, so the half tone stays.
    sprite.OwnMaterial().color = {0.5f, 0.5f, 0.5f};
    Draw();
    const float plain = Pixel(32, 32).r;
    sprite.OwnMaterial().shader = Materials::Get(MaterialType::Additive)->shader;
    for (float glow : {0.f, 0.4f}) {
        sprite.SetColor({glow, 0, 0});
        Draw();
        // The sprite's colour is added after being halved by the material: a glow of 0.4 brightens
        // by 0.2, and 0 leaves the pixel as it was.
        EXPECT_NEAR(Pixel(32, 32).r, plain + glow / 2, 0.02);
    }
}

}
