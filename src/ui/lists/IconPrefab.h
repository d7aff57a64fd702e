#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Animator;
class Group;
class Image;
class Material;
class Sprite;
}
class ILabeledIcon;

// A picture with a caption, in colour or grey. Its members hide the classes of their names: a derived class writes
// Engine::Image and Engine::Text. Who overrides its hooks calls them too.
class IconPrefab : public GUIItem {
    OBJECT(IconPrefab, GUIItem)
public:
    Ref<Engine::Image> Image;
    Ref<Engine::Text> Text;
    Ref<SceneObject> TextPanel;  // the caption's own object, unless one is named
    // ItemAnim and the appear sound wait for the entry's turn; see GUIItemAnimDelay.
    bool UseAnimDelay = false;
    Ref<Animator> ItemAnim;

    using GUIItem::Init;
    void Init(bool playSound);
    // An empty text hides the caption until the entry is next shown.
    virtual void Init(Sprite* sprite, std::string_view text, bool useFontColorSettings);
    // The colour counts only with the flag.
    void Init(Sprite* sprite, Color color, std::string_view text, bool useFontColorSettings);
    // None shows as "?". The flag is strictly a bool, lest a caption in quotes be taken for it.
    void Init(const ILabeledIcon* iconWithText, std::same_as<bool> auto isActive, bool useFontColorSettings) {
        InitLabeled(iconWithText, useFontColorSettings);
        SetActive(isActive);
    }
    // In colour, and its caption as the template draws it.
    void ShowPlain(const ILabeledIcon* iconWithText) { Init(iconWithText, true, false); }

    // One that is not active is grey.
    bool Active() const { return _active; }
    void SetActive(bool value);
    void SetImage(Sprite* sprite);
    virtual void SetAnimSpeed(float speed);
    float TextSize() const;
    void SetTextSize(float value);

    void OnLoaded() override;
    void OnWake() override { ShowActive(_active); }
    void OnEnable() override;

protected:
    virtual void ShowActive(bool isActive);
    Material* DefaultMaterial();

private:
    void InitLabeled(const ILabeledIcon* iconWithText, bool useFontColorSettings);
    Routine Appear();

    bool _active = true;
    Ref<Group> lockedGroup;  // greyed and faded along with the picture, where the whole tile is to look locked

    Ref<Material> defaultMaterial;
    RoutineHandle appearing;
};
