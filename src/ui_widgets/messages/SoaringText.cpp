/*
 * Shows one message at a time on a shared body and fades it out. The static calls and the message
 * events lead to Init, which places the body, sets the text and starts a wait; when that ends,
 * AnimStart plays the two tweens, and the end of the scale tween calls Deinit. A click before the
 * fade replaces the wait with a short one. While a message without an anchor is visible,
 * OnLateFrame moves it clear of windows, placement buttons and the tutorial.
 */
#include "ui_widgets/messages/SoaringText.h"

#include "camera/GameCamera.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "engine/object/Fields.h"
#include "engine/system/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "presentation/tweens/UITweener.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/WindowBody.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "ui_widgets/placement/RowInReach.h"

FIELDS(SoaringText, text, body, colorTweener, scaleTweener, fadeTime, defaultPosition, defaultWidth)

static constexpr float GapAboveElement = 20, TouchDelay = 0.1f;
static constexpr float FadeShareOfDuration = 0.75f;  // so much of the fade still counts as being shown

void SoaringText::Show(const std::string& text, float duration) { ShowAnchored(text, duration, nullptr); }

void SoaringText::Show(int level, float duration) {
    if (instance) instance->Init(level, duration);
}

void SoaringText::ShowLocked(std::string_view thing, int level, float duration) {
    Show(Named(thing, Language::Get(needLevelKey, level)), duration);
}

std::string SoaringText::Named(std::string_view thing, std::string_view message) {
    return Format("{0}\n{1}", ExLocalization::CapitalLocalize(thing), message);
}

void SoaringText::ShowTag(std::string_view key) {
    if (instance) instance->InitTag(key);
}

void SoaringText::ShowAnchored(const std::string& text, float duration, const Frame* element) {
    if (instance) instance->Init(text, duration, element);
}

void SoaringText::Hide() {
    if (instance) instance->Deinit();
}

void SoaringText::Init(int level, float duration) { Init(Language::Get(needLevelKey, level), duration); }
void SoaringText::InitTag(std::string_view key) { Init(Language::Get(key), Messages::UsualSeconds); }
void SoaringText::UpdateText(std::string_view message) { text->SetText(message); }
bool SoaringText::IsActive() const { return body->GetObject().IsActive(); }
// The text widget keeps its last message after hiding, so the comparison counts only while the
// body is active.
bool SoaringText::Shows(std::string_view message) const { return IsActive() && text->GetText() == message; }

// May be called while another message is showing or fading: the scale, colour, tweens and wait of
// the old one are all reset, so the new one starts fully visible.
void SoaringText::Init(const std::string& message, float duration, const Frame* element) {
    GameCamera::OnPreClick.AddOnce<&SoaringText::AnimStartDelay>(this);
    Place(element);
    body->GetObject().SetActive(true);
    body->GetObject().SetLocalScale(Vector3(1));
    text->SetColor(Color::White);
    text->SetText(message);
    for (UITweener* tween : {colorTweener, scaleTweener}) {
        tween->ResetToBeginning();
        tween->SetEnabled(false);
    }
    // A wait left over from the last message would fade this one too early.
    StopAllRoutines();
    // With a duration of 3 and a fade time of 1, the fade starts after 2.25 seconds and ends at
    // 3.25.
    StartRoutine(FadeOutIn(duration - FadeShareOfDuration * fadeTime));
}

// An anchored message gets half the usual width. The body first takes the element's position, then
// moves in its own local units to the middle of the element's upper edge and 20 above it.
void SoaringText::Place(const Frame* element) {
    SceneObject& object = body->GetObject();
    isAnchored = element;
    body->SetSize(AxisX, element ? defaultWidth / 2 : defaultWidth);
    if (!element) return object.SetLocalPosition(defaultPosition);
    const Rect& rect = element->GetRect();
    object.SetPosition(element->GetObject().Position());
    object.SetLocalPosition(object.LocalPosition() + Vector3(rect.Center().x, rect.Max().y + GapAboveElement, 0));
}

// While somebody speaks, both must be readable; and the player must see the buttons of what he is placing, and how to
// close a window.
void SoaringText::OnLateFrame() {
    if (isAnchored || !IsActive()) return;
    // The text may have changed in this frame, and its rectangle is measured just below.
    Layout::Update();
    constexpr float plate = 40, counters = 88;
    const float scale = Canvas::ScaleFactor();
    const Rect words = text->GetFrame().ScreenRect();
    // The words are widened by 40 canvas units on each side to allow for the plate; the room loses
    // 88 at the top. Both are scaled, as the rectangles are in pixels.
    Rect area = Rect::Between(words.Min() - plate * scale, words.Max() + plate * scale);
    const Rect room = Rect::Between({}, Vector2(Screen::Size()) - Vector2(0, counters * scale));
    const float before = area.y;
    // Each step starts from the height that the one before it found, so the order of the obstacles
    // can affect where the message ends up.
    for (const WindowBase* window : WindowBase::Opened())
        if (const auto* frame = window ? window->GetComponent<WindowBody>() : nullptr)
            area.y = UITutorialInterface::HeightClear(area, room, frame->Head());
    area.y = UITutorialInterface::HeightClear(area, room, RowInReach::Covered());
    area.y = UITutorialInterface::HeightClear(area, room);
    // Back from pixels to canvas units: at a scale of 2, a move of 60 pixels shifts the body by
    // 30. The shift is added to the current position, and the next frame measures from there.
    const float shift = (area.y - before) / scale;
    SceneObject& object = body->GetObject();
    if (shift != 0) object.SetLocalPosition(object.LocalPosition() + Vector3(0, shift, 0));
}

Routine SoaringText::FadeOutIn(float seconds) {
    co_await Seconds(seconds);
    AnimStart();
}

// Drops the running wait for one of 0.1 seconds. Another click within that time starts it again.
void SoaringText::AnimStartDelay() {
    StopAllRoutines();
    StartRoutine(FadeOutIn(TouchDelay));
}

void SoaringText::AnimStart() {
    StopAllRoutines();
    // From here on a click must not start a new wait, which would play the fade from its beginning
    // again.
    GameCamera::OnPreClick.Remove<&SoaringText::AnimStartDelay>(this);
    scaleTweener->SetOnFinished(EventDelegate::Of<&SoaringText::Deinit>(this));
    for (UITweener* tween : {colorTweener, scaleTweener}) {
        tween->duration = fadeTime;
        tween->ResetToBeginning();
        tween->PlayForward();
    }
}

// The event goes out first, while the body is still active, and also when no message was showing.
// Disabling the tweens stops a fade that is half done.
void SoaringText::Deinit() {
    hideMessage();
    body->GetObject().SetActive(false);
    colorTweener->SetEnabled(false);
    scaleTweener->SetEnabled(false);
    StopAllRoutines();
    GameCamera::OnPreClick.Remove<&SoaringText::AnimStartDelay>(this);
}

void SoaringText::OnWake() {
    instance = this;
    // Needed before any Init, which uses the body without checking it.
    if (!body) body = &text->GetFrame();
}

void SoaringText::OnEnable() {
    heard.To<&Self::OnShowRequested>(Messages::OnMessageShowRequested);
    heard.To<&Self::Deinit>(Messages::OnMessageHideRequested);
    heard.To<&Self::Deinit>(GUIManager::OnWindowOpened);
}

void SoaringText::OnDisable() {
    heard.Stop();
    // This one is registered by Init and not through the listening object, so stopping that does
    // not remove it.
    GameCamera::OnPreClick.Remove<&SoaringText::AnimStartDelay>(this);
}
