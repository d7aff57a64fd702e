/*
 * Common ground for the dialog tests: it starts a player with the dialog window, shows and presses
 * things, and records which actions ran. Show and Press settle the interface before they return,
 * so a test that needs a moment in between has to call the underlying functions itself.
 */
#pragma once

#include "support/PlayerTest.h"
#include "support/TestInterface.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/dialogs/UIDialog.h"

class DialogTest : public PlayerTest {
protected:
    using Calls = std::vector<std::string>;

    // With members of the dialog's template that differ from the game's.
    void Start(std::string_view changes = "") {
        ItemKind("plank", "goods", R"("BasicPrice": 40, "icon": "timber")");
        StartPlayer(R"({ "use": "services/Pricing" }, { "use": "services/Characters" }, )" +
                    TestInterface::With(R"({ "use": "windows/Dialog", )" + std::string(changes) + "}", "",
                                        R"({ "use": "ui/FloatingMessage" })"));
        TestInterface::Settle();
    }

    static void Show(const UIDialog::Elements& elements, const Callback<>& onCancel = {}) {
        GUIController::ShowDialog("Title", elements, onCancel);
        TestInterface::Settle();
    }
    static void Press(std::string_view path) {
        TapWidget(path);
        TestInterface::Settle();
    }
    static bool IsOpen() { return !TestInterface::OpenWindows().empty(); }
    // The names of the parts that a panel shows, in their order.
    static Calls PartsIn(std::string_view panel) {
        // Parts stay in the panel for later requests, so the inactive ones are left out here.
        Calls names;
        for (SceneObject* part : WidgetAt(panel).Children())
            if (part->IsActive()) names.push_back(part->Name());
        return names;
    }

    Callback<> Note(std::string call) {
        return Callback<>([this, call] { calls.push_back(call); });
    }
    // Hands over the record and leaves it empty for the next check.
    Calls TakeCalls() { return std::exchange(calls, {}); }

private:
    Calls calls;
};
