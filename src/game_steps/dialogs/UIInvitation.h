#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Text;
}
struct StringLocale;

// Rosa at the edge of the screen, with something to show: the player taps her, or leaves her standing and does as he
// likes. Where she has a quest to offer she stands there already, and only speaks. It hides its panel, so that is an
// object below its own.
class UIInvitation : public Component {
    OBJECT(UIInvitation, Component)
public:
    static UIInvitation* Instance() { return instance; }

    static inline Event<> OnAccepted;

    // Again and again, while she is to be seen.
    void Show(const StringLocale& line);
    void Hide();
    bool IsShown() const;
    void Accept();

    void OnWake() override;

private:
    void Beckon();

    static inline Ref<UIInvitation> instance;

    Ref<SceneObject> panel, speaker, button;
    Ref<Text> text;

    double beckoned = 0;
};
