#pragma once

#include "core/ILabeledIcon.h"
#include "ui_widgets/hints/UIHint.h"

namespace Engine {
class Button;
class Image;
class Text;
}
class EntityData;
class GUIList;
class Item;
class ItemCraftData;
class ItemData;

// The game's one hint. It belongs to the window that it was opened over, and closes with it. Asked again for what it
// shows, or at the same place, it closes; asked for nothing, it stays as it is.
class UIItemHint : public UIHint {
    OBJECT(UIItemHint, UIHint)
public:
    // Null in an interface without it.
    static UIItemHint* Find();

    void Init(const Item& item, SceneObject* tapTarget);
    void Init(const ItemData* kind, SceneObject* tapTarget);
    void Init(const EntityData* kind, SceneObject* tapTarget);
    // A free one lists no components.
    void Init(const ItemCraftData* recipe, SceneObject* tapTarget, bool free);
    // With texts that are already localised. What is empty is left out.
    void Init(std::string_view title, std::string_view description, Sprite* icon, SceneObject* tapTarget);
    void Init(std::string_view title, const LabeledIcons& items, std::string_view description, SceneObject* tapTarget);

    WindowBase* Owner() const { return _owner; }
    void ShowItem(const ItemData* kind);
    void HideShowButton();

protected:
    void OnInit(SceneObject* tapTarget) override;
    void OnClose() override;

private:
    // An object's Id, or a text.
    using Target = std::variant<std::monostate, uint64_t, std::string>;

    // When it is true, the hint is open and blank.
    bool TryOpenHint(Target target, SceneObject* tapTarget);
    void ClearContents();
    void SetOwner(WindowBase* window);

    void ShowDescription(std::string_view description, float widthFactor);
    void ShowIcon(Sprite* icon);
    void ShowRefill(const ItemData& kind);
    void RefreshTimer();
    void StopTimer();

    Ref<Image> sourceImage;
    Ref<Text> titleText, descriptionText, freeText, timeText, timeDescription;
    Ref<GUIList> componentsItems;  // of ItemPrefabs
    Ref<SceneObject> timePanel;
    Ref<Button> ShowButton;
    // The description's width, which grows for texts of that many characters and more.
    float defaultWidth = 245;
    int maxTextLenght = 250;

    Ref<WindowBase> _owner;
    Target previousTarget;
    Ref<SceneObject> previousTapTarget;
    int64_t nextTimer = -1;
};
