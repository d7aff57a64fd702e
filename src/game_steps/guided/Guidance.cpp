/*
 * Helps the guided steps speak, point and give way to windows that don't belong to them. Say
 * chooses between a bubble over an entity and the guide's panel; Clear takes both away together
 * with the pointer. GiveWayToOtherWindows keeps an OtherWindows rule alive through the step's undo
 * list, and that rule looks at the open windows again whenever one opens or closes.
 */
#include "game_steps/guided/Guidance.h"

#include "camera/InputRestrictions.h"
#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueueData.h"
#include "quests/steps/TutorialBase.h"
#include "quests/steps/TutorialPrefab.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui_widgets/guide/BubbleDialog.h"
#include "windows/progress/UIProgressInterface.h"
#include "windows/recipes/UIFeedBase.h"
#include "windows/shop/ShopWindow.h"

namespace Guidance {

namespace {

// Each event looks at all the windows anew, so overlapping ones count as one stay: if A opens,
// then B, the pointer is hidden once, and only the closing of the last leads to onGone.
class OtherWindows : public Object {
public:
    OtherWindows(TutorialBase* root, Callback<> onGone) : root(root), onGone(std::move(onGone)) {
        WindowBase::OnOpened.Add<&OtherWindows::Refresh>(this);
        WindowBase::OnClosed.Add<&OtherWindows::Refresh>(this);
        // With nothing open this ends at the early return, since wasOpen starts as false, so
        // onGone isn't called at the start.
        Refresh();
    }
    void Refresh() {
        const bool isOpen = IsOtherWindowOpen();
        if (isOpen) InputRestrictions::Allow(this, InputRestrictions::Restrictions::None, List);
        else InputRestrictions::Disallow(this);
        if (std::exchange(wasOpen, isOpen) == isOpen) return;
        UITutorialInterface::StepAside(isOpen);
        if (isOpen) FloatingGUI::Hide(root);
        else Delay::Call({this, [this] { Tell(); }});
    }

private:
    static InputRestrictions::Objects List() {
        InputRestrictions::Objects objects;
        for (const WindowBase* window : WindowBase::Opened())
            if (window && IsOtherWindow(*window)) objects.push_back(&window->GetObject());
        return objects;
    }
    // Runs later than the close that asked for it. If another window has opened meanwhile, wasOpen
    // is true again and onGone stays uncalled.
    void Tell() const {
        if (!wasOpen) onGone();
    }

    Ref<TutorialBase> root;
    Callback<> onGone;
    bool wasOpen = false;
};

}

ComponentJobQueueData* QueueOf(const EntityBase* entity) {
    return entity ? entity->GetData<ComponentJobQueueData>() : nullptr;
}

void Say(TutorialPrefab& step, const StringLocale& text, UITutorialInterface::TutorialPosition position,
         const EntityData* speaker) {
    using enum UITutorialInterface::TutorialPosition;
    if (!text.IsAssigned()) return;
    SceneObject* character = speaker ? speaker->Prefab() : nullptr;
    EntityBase* first = step.Targets().empty() ? nullptr : step.Targets().front().Get();
    // A speaker met only in windows is given no entity here, so even OverHead falls back to the
    // panel at the top left.
    EntityBase* speaking =
        BubbleDialog::IsMetOnlyInWindows(speaker) ? nullptr : BubbleDialog::GetTarget(first, character);
    if (position == OverHead) {
        const bool isSeen = speaking && UITutorialInterface::IsMapInSight();
        if (isSeen && BubbleDialog::Show(speaking, step.Root(), text.Text())) return;
        position = TopLeft;
    }
    UITutorialInterface::Show(text.Text(), {}, position, false, speaking ? static_cast<Object*>(speaking) : character);
    if (step.Root()) UITutorialInterface::HideWith(*step.Root());
}

void Clear(TutorialPrefab& step) {
    UITutorialInterface::Hide(true);
    BubbleDialog::Hide(step.Root());
    FloatingGUI::Hide(step.Root());
}

void GiveWayToOtherWindows(TutorialPrefab& step, Callback<> onGone) {
    // The undo entry captures the shared pointer and so keeps the rule alive until it runs; there
    // the allowance and the stepping aside are withdrawn before the rule is let go.
    auto rule = std::make_shared<Owned<OtherWindows>>(Make<OtherWindows>(step.Root(), std::move(onGone)));
    step.Undo().Add(rule->Get(), [rule] {
        InputRestrictions::Disallow(rule->Get());
        UITutorialInterface::StepAside(false);
        *rule = nullptr;
    });
}

bool IsOtherWindow(const WindowBase& window) {
    return !window.Has(WindowSettings::Secondary) && !dynamic_cast<const UIFeedBase*>(&window) &&
           !dynamic_cast<const ShopWindow*>(&window) && !dynamic_cast<const UIProgressInterface*>(&window) &&
           !dynamic_cast<const UITutorialInterface*>(&window);
}

bool IsOtherWindowOpen() {
    return std::ranges::any_of(WindowBase::Opened(),
                               [](const WindowBase* window) { return window && IsOtherWindow(*window); });
}

}
