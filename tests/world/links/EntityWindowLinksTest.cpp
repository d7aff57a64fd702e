/*
 * Checks which window opens for a tapped or directly requested entity, and when none does. The
 * fixture sets up kinds that match the category, entity and behaviour links in different
 * combinations, then starts a map with two windows to open. Tests create an entity, tap or select
 * it, and compare the open windows with what MillWindow has recorded.
 */
#include "engine/object/Fields.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/GUIManager.h"
#include "world/links/EntityGUIManager.h"

using namespace TestInterface;
using testing::ElementsAre;
using testing::IsEmpty;

// The behaviour link names this class while the shed runs LinkedToolShed, so the link has to match
// through the base class.
class LinkedShed : public EntityBase {
    OBJECT(LinkedShed, EntityBase)
};
FIELDS(LinkedShed)

class LinkedToolShed : public LinkedShed {
    OBJECT(LinkedToolShed, LinkedShed)
};
FIELDS(LinkedToolShed)

class ShedWindow : public WindowBase {
    OBJECT(ShedWindow, WindowBase)
};
FIELDS(ShedWindow)

class MillWindow : public EntityWindowBase {
    OBJECT(MillWindow, EntityWindowBase)
public:
    // Filled before the base class decides about opening, so a request that it turns down is
    // recorded too.
    static inline std::vector<EntityBase*> askedFor;
    bool Open(EntityBase* entity) override { return askedFor.push_back(entity), EntityWindowBase::Open(entity); }
};
FIELDS(MillWindow)

class EntityWindowLinks : public MapObjectTest {
protected:
    EntityWindowLinks() {
        Data("tables/entities/mills/_folder.json", "{}");
        Building("mills/mill", R"("Size": [2, 2, 2], "AllowOtherPlayerClicks": true)");
        Building("mills/ruin", R"("Size": [2, 2, 2])");
        Building("well", R"("Size": [2, 2, 2])");
        EntityKind("mills/shed",
                   R"({ "behaviour": "LinkedToolShed", "components": { "MAP": { "Size": [2, 2, 2] } } })");
        EntityKind("mills/wind", "{}");
        // The shed matches all three lists and must get the ShedWindow of its behaviour. The ruin
        // matches by entity and by category, and the entity link must win. The wind has only its
        // category, and the well matches nothing.
        StartOnMap(Alone(R"({ "use": "widgets/Window", "parts": ["ShedWindow"] },
                            { "use": "widgets/Sheet", "parts": ["MillWindow"] })") +
                   R"(, { "entityGUIManager": {
            "CategoryLinks": [{ "Category": "mills", "Type": "MillWindow" }],
            "EntityLinks": [{ "Entity": "shed", "Type": "MillWindow" }, { "Entity": "ruin", "Type": "EntityWindowBase" }],
            "BehaviourLinks": [{ "Behaviour": "LinkedShed", "Type": "ShedWindow" }] } })");
        Settle();
    }

    static void TapOn(EntityBase& entity) {
        WorldTouches::LookAt(entity.Position());
        WorldTouches::Tap(entity.Position());
        Settle();
    }
};

TEST_F(EntityWindowLinks, ATapOnALoadedBuildingOpensItsWindowAndTheBackKeyClosesIt) {
    Create("mill");
    SaveAndReload();
    // Looked up again, since the entity is expected to come from the loaded save and not from
    // Create.
    TapOn(Find("mill"));
    EXPECT_THAT(OpenWindows(), ElementsAre("MillWindow"));
    EXPECT_THAT(MillWindow::askedFor, ElementsAre(&Find("mill")));
    PressBack();
    EXPECT_THAT(OpenWindows(), IsEmpty());
}

TEST_F(EntityWindowLinks, ATapBehindASheetOnlyClosesIt) {
    EntityBase& mill = Create("mill");
    TapOn(mill);
    // The sheet is open by now, so this tap closes it and never reaches the mill: one request
    // stays on record.
    TapOn(mill);
    EXPECT_THAT(OpenWindows(), IsEmpty());
    EXPECT_EQ(MillWindow::askedFor.size(), 1u);
}

TEST_F(EntityWindowLinks, TheFirstMatchCountsEvenWhenItsWindowIsMissing) {
    EntityBase& ruin = Create("ruin", {4, 0, 4});
    // The missing window is reported on creation, before any tap. Selecting the ruin then opens
    // nothing and does not fall back to the MillWindow of its category.
    EXPECT_TRUE(TookOneError("EntityWindowBase not found!"));
    MapOf(ruin).OnObjectSelect();
    EXPECT_THAT(OpenWindows(), IsEmpty());

    MapOf(Create("shed")).OnObjectSelect();
    EXPECT_THAT(OpenWindows(), ElementsAre("ShedWindow"));
}

TEST_F(EntityWindowLinks, SwitchedOnAgainItLinksEachEntityOnce) {
    EntityBase& early = Create("mill");
    EntityGUIManager::Instance()->SetEnabled(false);
    // Created while the manager is off, so it can only be linked when that is switched on again.
    // The early mill was linked before and must not be linked twice, or it would be recorded
    // twice.
    EntityBase& late = Create("mill", {4, 0, 4});
    MapOf(late).OnObjectSelect();
    EXPECT_THAT(MillWindow::askedFor, IsEmpty());

    EntityGUIManager::Instance()->SetEnabled(true);
    MapOf(early).OnObjectSelect();
    MapOf(late).OnObjectSelect();
    EXPECT_THAT(MillWindow::askedFor, ElementsAre(&early, &late));
}

TEST_F(EntityWindowLinks, ATapThatWasTakenOrIsOnAFriendsFarmOpensNothing) {
    EntityBase& own = Create("mill");
    // A handler that returns true takes the tap, and the window link must then stay out of it.
    MapOf(own).OnSelectFirst.Add<[] { return true; }>();
    MapOf(own).OnObjectSelect();
    VisitFriend();
    MapOf(Create("mill")).OnObjectSelect();
    EXPECT_THAT(MillWindow::askedFor, IsEmpty());
}

TEST_F(EntityWindowLinks, AWindowCanBeAskedForWithoutATap) {
    EXPECT_FALSE(EntityGUIManager::OpenEntityInterface(Create("well")));
    EntityBase& wind = Create("wind");
    EXPECT_TRUE(EntityGUIManager::OpenEntityInterface(wind));
    // Refused because the window is already open; the first request returned true.
    EXPECT_FALSE(EntityGUIManager::OpenEntityInterface(wind));
    EXPECT_THAT(OpenWindows(), ElementsAre("MillWindow"));
}
