/*
 * Checks how a held button changes its picture and restores it, and how a fixed layout places its
 * children. The button fixture builds one widget, subscribes a listener to both the tap event and
 * the requested sounds, then presses and lets time pass, so each button test starts from a held
 * button. Both subscriptions write to one list, which makes the order of sounds and taps
 * comparable.
 */
#include "ui/buttons/EnhancedButton.h"

#include "engine/draw/Material.h"
#include "engine/system/Input.h"
#include "engine/ui/Image.h"
#include "presentation/effects/AudioController.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

struct Listener : Object {
    void Tap(bool pressed) { heard.push_back(pressed ? "press" : "release"); }
    void Sound(std::string_view name, float) { heard.emplace_back(name); }
    std::vector<std::string> heard;
};

class EnhancedButtonTest : public GameTest {
protected:
    // Settings for the chosen type must be built before this call, as the second test does with
    // its row 3. The listener is subscribed before the press, or it would miss the first events.
    void MakeAndHold(int type) {
        button = &BuildUi(Format(R"({ "use": "widgets/PictureButton", "enhancedButton": { "buttonType": {0} },
            "set": { "icon.scale": 2, "icon/Image.color": "#ff0000" } })",
                                 type));
        icon = button->GetComponentBelow<Image>();
        button->GetComponent<EnhancedButton>()->OnTap.Add<&Listener::Tap>(&listener);
        AudioController::OnAudioRequested2D.Add<&Listener::Sound>(&listener);
        Input::Press(CenterOf(*button));
        RunFor(0.2);
    }
    void ExpectRest() {
        EXPECT_EQ(icon->GetObject().LocalScale().x, 2);
        EXPECT_EQ(icon->GetColor(), Color(1, 0, 0));
        EXPECT_EQ(&icon->GetMaterial(), &Material::Default());
    }

    Listener listener;
    Ref<SceneObject> button;
    Ref<Image> icon;
};

TEST_F(EnhancedButtonTest, APressShrinksLightsAndSoundsAndAReleaseRestores) {
    MakeAndHold(0);
    // The picture is authored at scale 2, so 1.8 is nine tenths of its own size.
    EXPECT_FLOAT_EQ(icon->GetObject().LocalScale().x, 1.8f);
    EXPECT_EQ(icon->GetColor(), Color(0.37f, 0, 0));
    EXPECT_EQ(icon->GetMaterial().shader, Shader::Lit);
    Input::Release();
    RunFor(0.2);
    ExpectRest();
    EXPECT_THAT(listener.heard, ElementsAre("tap", "press", "release"));
}

TEST_F(EnhancedButtonTest, HiddenWhileHeldItReleasesAndComesBackAtRest) {
    Build(R"({ "enhancedButtonSettings": { "Rows": [{ "Index": 3, "PressedSize": 0.5, "PressSound": "" }] } })");
    MakeAndHold(3);
    EXPECT_FLOAT_EQ(icon->GetObject().LocalScale().x, 1);
    button->SetActive(false);
    EXPECT_THAT(listener.heard, ElementsAre("press", "release"));
    button->SetActive(true);
    // Checked at once and again two frames later, so that a late restore or a press effect still
    // running would show.
    ExpectRest();
    Frames(2);
    ExpectRest();
}

using FixedLayoutTest = GameTest;

// The hidden child takes no marker: a gets one, b gets two, and c, for which none is left, gets
// two as well. Rotation is compared too, since two is turned by 30 degrees.
TEST_F(FixedLayoutTest, ChildrenBeyondTheMarkersShareTheLast) {
    BuildUi(R"({ "children": [
        { "name": "one", "frame": { "size": 1, "position": [-100, 50] } },
        { "name": "two", "rotation": [0, 0, 30], "frame": { "size": 1, "position": [200, 0] } },
        { "frame": { "size": 50, "position": [30, 30] }, "fixedLayoutGroup": { "Positions": ["#one", "#two"] }, "children": [
            { "name": "hidden", "active": false, "frame": {} }, { "name": "a", "frame": { "size": 9 } },
            { "name": "b", "frame": { "size": 9 } }, { "name": "c", "frame": { "size": 9 } } ] } ] })");
    for (auto [child, marker] : {std::pair{"a", "one"}, {"b", "two"}, {"c", "two"}}) {
        EXPECT_TRUE(SamePosition(WidgetAt(child).Position(), WidgetAt(marker).Position())) << child;
        EXPECT_NEAR(WidgetAt(child).Euler().z, WidgetAt(marker).Euler().z, 0.01) << child;
    }
}

}
