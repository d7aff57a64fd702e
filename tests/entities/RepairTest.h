/*
 * Gives the repair tests a common world and a way to read what a tap brings. A tap answers with a
 * floating text or with a dialog: the text is returned by TapOn(), and the elements of the dialog
 * are kept for InDialog() to search by type. The constructor puts the data in place before Start()
 * loads the scene.
 */
#pragma once

#include "quests/lines/QuestDatabase.h"
#include "quests/lines/QuestManager.h"
#include "support/MapObjectTest.h"
#include "support/TestInterface.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/messages/SoaringText.h"

// A map with floating texts, 100 coins, and two quests that the test begins and completes. Dialogs are only noted.
class RepairTest : public MapObjectTest {
protected:
    static constexpr Vector3 Plot{4, 0, 4};

    RepairTest() {
        Data("settings/PlayerExperience.json",
             R"({ "maxLevel": 20, "levels": [{ "Level": 1, "experienceExpression": 100000 }] })");
        HideData("tables/quests");
        // The lone pause keeps a quest that has begun open until the test completes it.
        for (auto [id, name] : {std::pair(1, "bread"), {2, "milk"}})
            Data(Format("tables/quests/{0}.json", name), Format(R"({ "id": {0}, "Title": "{1}", "Level": 19,
                "stages": [{ "children": [{ "tutorialActionPause": {} }] }] })",
                                                                id, name));
        Data("templates/sections/QuestManager.json", R"({ "questManager": { "isEnabled": true, "QuestGroups": [
            { "Key": "a", "quests": ["bread"] }, { "Key": "b", "quests": ["milk"] } ] } })");
        ItemKind("plank", "goods", R"("BasicPrice": 20)");
    }

    void Start(std::string_view moreInScene = "") {
        StartOnMap(Format(R"({ "use": "services/Pricing" }, {0} {1})", moreInScene,
                          TestInterface::Alone("", "", R"({ "use": "ui/FloatingMessage" })")));
        TestInterface::Settle();
        Give("coins", 100);
        GUIController::CallDialog.Add<&NoteDialog>();
    }

    static QuestData* Quest(std::string_view name) { return QuestDatabase::Instance()[name]; }
    static QuestManager& Quests() { return *QuestManager::Current(); }

    // The floating text that a tap brings.
    static std::string TapOn(const EntityBase& entity) {
        // The old dialog and text are cleared first, so nothing read after the tap can stem from
        // an earlier one.
        dialog.clear();
        SoaringText::Hide();
        MapOf(entity).OnObjectSelect();
        return SoaringText::Instance()->IsActive() ? TextOf("FloatingMessage/label") : "";
    }
    // Null if no element has that type. The pointer belongs to the noted dialog, which the next
    // TapOn() empties.
    template <class Kind> static Kind* InDialog() {
        for (const auto& element : dialog)
            if (auto* found = dynamic_cast<Kind*>(element.get())) return found;
        return nullptr;
    }
    // A copy of the local player's farm.
    static void VisitTwin() {
        // Saved first, so that the visited copy holds what the test has just changed.
        Me().Save();
        VisitFriend(Player::GetLastLoadedProfile());
    }

    static inline GUIController::Elements dialog;

private:
    static void NoteDialog(const GUIController::Elements& elements, const std::string&, const Callback<>&) {
        dialog = elements;
    }
};
