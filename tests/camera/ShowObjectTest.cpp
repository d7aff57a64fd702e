/*
 * Sends the camera to objects through ExShow and checks what a player would notice: where the view
 * ends, its zoom, the dark vignette and the arrow. A test places things, calls ShowObject, lets
 * time pass with RunFor, then taps or destroys something and compares. The first argument owns the
 * arrow and the permissions; where it is nullptr the checks look for both on the camera itself.
 * The last test starts a player and asks for a kind of entity in place of an object.
 */
#include "CameraTest.h"
#include "Marker.h"
#include "camera/ExShow.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/ui/Image.h"
#include "support/EntityTest.h"
#include "support/TestInterface.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/GUIVignette.h"

// As the windows do that look at somebody.
class CloseUp : public WindowBase {
    OBJECT(CloseUp, WindowBase)
    void OnOpen() override {
        // Read before the call to Zoom, or closing would bring back the close zoom instead of the
        // one found on opening.
        zoomBefore = GameCamera::Instance()->ZoomTarget();
        GameCamera::Instance()->Zoom(ZoomingCamera::ZoomLevel::Close);
    }
    void OnClose() override { GameCamera::Instance()->Zoom(zoomBefore); }

    float zoomBefore = 0;
};
FIELDS(CloseUp)

namespace {

class ShowObjectTest : public CameraTest {
protected:
    void SetUp() override {
        // Two windows from the same widget, which differ in their part alone, so that OpenWindow
        // can tell them apart by type.
        Start("", TestInterface::Alone(R"({ "use": "widgets/Window", "parts": ["WindowBase"] },
                                          { "use": "widgets/Window", "parts": ["CloseUp"] })"));
        TestInterface::Settle();
    }
    static bool IsDarkened() { return GUIVignette::Main()->GetComponent<Image>()->IsEnabled(); }
    static bool IsArrowDrawn(const Object& owner) {
        FloatingElement* arrow = FloatingGUI::Get(&owner);
        // Get may return null for an owner without an arrow, and that counts as not drawn.
        return arrow && arrow->IsActiveAndEnabled();
    }
};

TEST_F(ShowObjectTest, ItFliesThereFitsTheZoomAndATapBringsThatBack) {
    SceneObject& barn = Thing({9, 0, 0});
    barn.AddComponent<BoxCollider>().size = {6, 0, 6};
    GUIManager::OpenWindow<WindowBase>();
    ExShow::ShowObject(nullptr, &barn);
    RunFor(2);
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
    EXPECT_THAT(Centre(), IsAt({9, 0, 0}));
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.42f);
    EXPECT_THAT(FloatingGUI::Get(&Cam())->Offset(), IsAt(AxisUp));
    EXPECT_TRUE(IsDarkened() && IsArrowDrawn(Cam()));

    WorldTouches::Tap(Centre());
    // Long enough for the way back, since the zoom returns to 0.5 over time and not at the tap.
    RunFor(1.3);
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.5f);
    EXPECT_FALSE(FindWidget("FloatingArrow"));
    EXPECT_FALSE(IsDarkened() || GameCamera::GotPermissions(&Cam()));
}

TEST_F(ShowObjectTest, TheZoomOfItsBeginningComesBackWhateverZoomsOrOpensMeanwhile) {
    // The close-up changes the zoom first and is closed by the show. The 0.5 from before both must
    // return, neither the close zoom nor the 0.4 set in between.
    GUIManager::OpenWindow<CloseUp>();
    RunFor(1.1);
    ExShow::ShowObject(nullptr, &Thing({3, 0, 0}));
    RunFor(2);
    Cam().TrySetZoom(0.4f);
    GUIManager::OpenWindow<WindowBase>();
    RunFor(1);
    EXPECT_TRUE(ExShow::IsOn() && IsDarkened());

    GUIManager::CloseAllWindows();
    RunFor(1);
    WorldTouches::Tap(Centre());
    RunFor(1.3);
    EXPECT_FLOAT_EQ(Cam().GetZoom(), 0.5f) << "and not that of the window which it has closed";
}

TEST_F(ShowObjectTest, ABlockedTapOnlyHidesTheArrowAndTheObjectTakesIt) {
    SceneObject &quest = Thing(), *barn = &Thing({3, 0, 0});
    // Blocked before the show begins, so the tap can't end it: the arrow goes, while the vignette
    // and the show stay and the barn may be clicked.
    GameCamera::Block(&quest, Restrictions::Clicks);
    ExShow::ShowObject(&quest, barn);
    RunFor(2);
    WorldTouches::Tap(Centre());
    EXPECT_FALSE(IsArrowDrawn(quest));
    EXPECT_TRUE(IsDarkened() && Cam().IsShowing());
    EXPECT_TRUE(GameCamera::CheckClickAllowed(barn, false));
}

TEST_F(ShowObjectTest, OnlyAnotherRealShowOrTheLossOfTheObjectEndsIt) {
    SceneObject &first = Thing(), &second = Thing(), &cart = Thing({5, 0, 0});
    ExShow::ShowObject(&first, &Thing());
    ExShow::ShowObject(&second, GameCamera::Objects{});
    ExShow::ShowObject(&second, &cart);
    EXPECT_FALSE(FloatingGUI::DoesExists(&first));
    EXPECT_FALSE(GameCamera::GotPermissions(&first));
    EXPECT_TRUE(IsArrowDrawn(second));

    // Owner and shown object both go, and a second later neither arrow nor vignette may be left
    // behind.
    DestroyNow(&second);
    DestroyNow(&cart);
    RunFor(1);
    EXPECT_FALSE(FindWidget("FloatingArrow"));
    EXPECT_FALSE(IsDarkened());
}

TEST_F(ShowObjectTest, OfSeveralEntitiesTheNearestGetsAnArrowAtItsHeight) {
    // The first marker is made without a scene object and must be passed over; of the others the
    // one at 3 beats the one at 9.
    auto viewless = Make<Marker>(), far = Make<Marker>(&Thing({9, 0, 0})), near = Make<Marker>(&Thing({3, 0, 0}));
    ExShow::ShowObject(nullptr, GameCamera::Getters{viewless.Get(), far.Get(), near.Get()});
    EXPECT_EQ(FloatingGUI::GetTarget(&Cam()), near->GetGameObject());
    EXPECT_THAT(FloatingGUI::Get(&Cam())->Offset(), IsAt({0, 4, 0}));
    EXPECT_THAT(Cam().CurrentShowTargets(), ElementsAre(near->GetGameObject()));
}

using ShowKindTest = EntityTest;

TEST_F(ShowKindTest, TheNearestOfThePlayersOwnIsShown) {
    EntityKind("well", R"({ "prefab": {} })");
    StartPlayer(R"({ "use": "camera/WorldCamera" })");
    // No well stands yet, so there is nothing to show and the camera stays free.
    ExShow::ShowObject(nullptr, &Kind("well"));
    EXPECT_FALSE(GameCamera::Instance()->IsShowing());

    // The wells are placed relative to where the camera looks at the start, so that 4 against 9
    // holds on whatever map the player begins.
    Vector3 start = GameCamera::PointCamera();
    Create("well", start + Vector3(9, 0, 0));
    Create("well", start + Vector3(0, 0, 4));
    ExShow::ShowObject(nullptr, &Kind("well"));
    RunFor(2);
    EXPECT_THAT(GameCamera::PointCamera(), IsAt(start + Vector3(0, 0, 4)));
}

}
