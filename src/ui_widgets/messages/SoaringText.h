#pragma once

#include "core/Messages.h"
#include "engine/object/Listening.h"
#include "engine/scene/Component.h"

namespace Engine {
class Frame;
class Text;
}
class UITweener;

// The one floating message; it answers Messages::Show. A new one replaces it, a touch cuts it short, and a window
// that opens hides it. Without an instance, requests are lost.
class SoaringText : public Component {
    OBJECT(SoaringText, Component)
public:
    static constexpr std::string_view needLevelKey = "Level_needed";

    using HideMessage = Event<>;
    HideMessage hideMessage;

    static SoaringText* Instance() { return instance; }
    static void Show(const std::string& text, float duration = Messages::UsualSeconds);
    // Tells that this level is needed.
    static void Show(int level, float duration = Messages::UsualSeconds);
    // The same below the name of what it is needed for, which is a key.
    static void ShowLocked(std::string_view thing, int level, float duration = Messages::UsualSeconds);
    static std::string Named(std::string_view thing, std::string_view message);
    // The text of that key.
    static void ShowTag(std::string_view key);
    // Just above the element.
    static void ShowAnchored(const std::string& text, float duration, const Frame* element);
    static void Hide();

    void Init(const std::string& message, float duration, const Frame* element = nullptr);
    void Init(int level, float duration);
    void InitTag(std::string_view key);
    // The timing stays as it is.
    void UpdateText(std::string_view message);
    bool IsActive() const;
    bool Shows(std::string_view message) const;
    void Deinit();

    // Fades out, at once or in a moment.
    void AnimStart();
    void AnimStartDelay();

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    void OnShowRequested(const std::string& message, float duration) { Init(message, duration); }
    void Place(const Frame* element);
    Routine FadeOutIn(float seconds);

    static inline Ref<SoaringText> instance;

    Ref<Text> text;
    Ref<Frame> body;  // what is placed, shown and hidden: the text's own frame, unless it stands on a plate
    Ref<UITweener> colorTweener, scaleTweener;
    float fadeTime = 1;
    Vector3 defaultPosition;
    float defaultWidth = 0;
    bool isAnchored = false;
    Listening heard{this};
};
