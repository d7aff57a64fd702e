#pragma once

#include "core/language/StringLocale.h"
#include "engine/ui/Anchors.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class Bubble;
class BubbleGroup;
class IMapObject;
class MapObject;
class NodeArea;
struct Icons;

// Asks what becomes of a dragged object: with a row of bubbles over it, or as a small window beside the bubbles that
// flip and store it. Closing the window leaves the drag running. Others open it for a yes or no of their own.
class UIConfirmAction : public WindowBase {
    OBJECT(UIConfirmAction, WindowBase)
public:
    static UIConfirmAction* Instance() { return instance; }

    // Each button closes the window before its action runs.
    void Init(Callback<> onConfirm, Callback<> onCancel, const StringLocale& questionKey);

private:
    void OnWake() override;
    // Gone at once, since it lies over the place that the player wants to see.
    void OnClose() override { AnimatorFinish(); }

    void Bind(Button& button, Callback<> action);
    void UpdateConfirmUI(bool visible);
    void ShowBubbles(IMapObject& object);
    void HideBubbles(IMapObject& object);
    void OnPlaceJudged(IMapObject&, const NodeArea&, bool isAllowed);
    void ShowVerdict();
    static Bubble* AddButton(BubbleGroup& group, const Icons& icon, Callback<> action);

    void AskToStore(MapObject& object);
    void AddEntityInStorage(MapObject& object);

    static inline Ref<UIConfirmAction> instance;

    Ref<Button> CancelButton, ConfirmButton;
    Ref<Text> Question;
    bool allowStorage = false, useConfirmationBubbles = false;
    Margins rowMargins;  // what the bubbles leave free of the screen

    Ref<Bubble> tick, cross;
    bool isPlaceAllowed = true;
};
