/*
 * Checks how show and hide requests of several owners add up to the visibility of interface parts.
 * Each test makes requests, lets frames pass and compares the reported changes with the expected
 * ones.
 */
#include "ui/WindowSamples.h"

using testing::ElementsAre;
using testing::IsEmpty;

class InterfaceParts : public WindowsTest {
protected:
    InterfaceParts() {
        Start();
        GUIManager::OnUIVisibilityChanged
            .Add<[](const std::string& part, bool visible) { changes.push_back((visible ? "+" : "-") + part); }>();
    }
    // The frames must run first, as changes are reported during them; the exchange empties the
    // list for the next step.
    static std::vector<std::string> ChangesOfFrame() { return Frames(), std::exchange(changes, {}); }

    // Static because the handler lambda is a template argument and cannot capture the fixture.
    static inline std::vector<std::string> changes;
};

TEST_F(InterfaceParts, OneShowOutweighsAllHides) {
    GUIManager::UIShow(nullptr, {"Main"});
    GUIManager::UIHide(low, {"Main"});
    GUIManager::UIHideAll(high);
    EXPECT_FALSE(GUIManager::IsUIHidden("Main"));
    EXPECT_THAT(ChangesOfFrame(), ElementsAre("-Bubbles"));

    GUIManager::UIReset(nullptr);
    EXPECT_THAT(ChangesOfFrame(), ElementsAre("-Main"));
    // This replaces high's earlier request and spares the named parts; Main stays hidden through
    // low.
    GUIManager::UIHideAll(high, {"Main", "Bubbles"});
    EXPECT_THAT(ChangesOfFrame(), ElementsAre("+Bubbles"));
}

TEST_F(InterfaceParts, WhatIsUndoneWithinAFrameIsNotReported) {
    GUIManager::UIHideAll(low);
    GUIManager::UIReset(low);
    EXPECT_THAT(ChangesOfFrame(), IsEmpty());
}

TEST_F(InterfaceParts, WindowsHoldTheirRequestsWhileTheyAreOpen) {
    middle->SetSettings(WindowSettings::HideMainUI);
    middle->Open();
    EXPECT_THAT(ChangesOfFrame(), ElementsAre("-Main"));
    middle->Close();
    EXPECT_THAT(ChangesOfFrame(), ElementsAre("+Main"));

    // This hides both parts, but the open window keeps Bubbles visible until it closes.
    GUIManager::UIHideAll(nullptr);
    middle->SetSettings(WindowSettings::Normal);
    middle->Open();
    EXPECT_THAT(ChangesOfFrame(), ElementsAre("-Main"));
    middle->Close();
    EXPECT_THAT(ChangesOfFrame(), ElementsAre("-Bubbles"));
}
