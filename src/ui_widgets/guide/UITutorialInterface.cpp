/*
 * Puts up the guide's lines with their button and speaker, and takes them down again. Show first
 * runs what the last line left pending, then sets up the new one. A speaker on the map gets a tail
 * that a routine steers frame by frame, others appear in the portrait. TakePending empties what it
 * hands out, so the ways of ending a line can all call it and the action still runs once. The
 * window, the talking unit and its idle state are static, shared by all callers.
 */
#include "ui_widgets/guide/UITutorialInterface.h"

#include "camera/GameCamera.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Text.h"
#include "presentation/effects/AudioController.h"
#include "quests/steps/ITutorialStageController.h"
#include "quests/steps/UndoList.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/entities/EntityBase.h"
#include "state/entities/EntityData.h"
#include "town/units/MobPrefabPool.h"
#include "town/units/UnitAppearance.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/WindowBackground.h"
#include "ui_widgets/guide/BubbleDialog.h"
#include "world/map/Map.h"

FIELDS(UITutorialInterface, nextButton, nextButtonImage, text, dialogBubble, dialogBubblePrefab, tail, mobPanel,
       mainRect, mainPanel)

namespace {

using TutorialPosition = UITutorialInterface::TutorialPosition;

constexpr std::string_view TalkState = "Talk", IdleStates[] = {"Idle1", "Idle2", "Idle3", "Idle4"};
constexpr float RoomForWindows = 256;
// Shares of the remaining way, in a second.
constexpr float PanelSlideRate = 10, TailSlideRate = 25, TailGrowthRate = 10;
constexpr float LongEnoughToArrive = 1000;

// As an anchor, with y = 1 at the upper edge. Top and Bottom count as left corners because their
// slide is measured from the left; BottomRight, OverHead and BottomCommon share the default.
Vector2 CornerOf(TutorialPosition position) {
    using enum TutorialPosition;
    switch (position) {
    case TopLeft:
    case Top: return {0, 1};
    case TopRight: return {1, 1};
    case BottomLeft:
    case Bottom: return {0, 0};
    default: return {1, 0};
    }
}

// ShowSpeaker then prefers the portrait to a unit that stands under the dimming.
bool IsScreenDarkened() {
    return std::ranges::any_of(WindowBase::Opened(),
                               [](const WindowBase* window) { return window && WindowBackground::Dims(*window); });
}

// Does nothing but last until the next frame. While justShown holds it, a weak Hide spares the
// line, and so does TryClose if the line is a caption.
Routine OneFrame() { co_await NextFrame(); }

}

void UITutorialInterface::OnWake() {
    instance = this;
    // Read before a nod moves the bubble or the tail shrinks; both are later set from these.
    dialogPosition = dialogBubble->LocalPosition();
    startTailSize = tail->SizeDelta();
    nextButton->OnClick.Add<&UITutorialInterface::NextStep>(this);
    Map::OnRefused.AddOnce<&UITutorialInterface::OnTapRefused>(this);
}

bool UITutorialInterface::IsOpen() { return instance && instance->GetObject().IsActive() && !instance->IsClosing(); }
Rect UITutorialInterface::Covered() {
    // StepAside hides only the bubble and leaves the window open, so both have to be asked.
    const bool isSeen = IsOpen() && instance->mainPanel && instance->dialogBubble->IsActiveInScene();
    return isSeen ? instance->mainPanel->ScreenRect() : Rect();
}
BubbleDialog* UITutorialInterface::DialogBubblePrefab() {
    return instance ? instance->dialogBubblePrefab.Get() : nullptr;
}
// With an area at y = 100, 50 high, a cover from 80 to 200 and a room from 0 to 400, above is 200
// and below is 30. Both fit, and 70 down is less than 100 up, so the answer is 30. If the room
// began at 40, it would be 200. Where neither fits, the area stays.
float UITutorialInterface::HeightClear(const Rect& area, const Rect& room, const Rect& cover) {
    if (cover.width <= 0 || !cover.Overlaps(area)) return area.y;
    const float above = cover.Max().y, below = cover.y - area.height;
    const bool fitsAbove = above + area.height <= room.Max().y, fitsBelow = below >= room.y;
    if (fitsAbove && fitsBelow) return above - area.y < area.y - below ? above : below;
    return fitsAbove ? above : fitsBelow ? below : area.y;
}
Button* UITutorialInterface::NextButton() { return instance ? instance->nextButton.Get() : nullptr; }

void UITutorialInterface::Show(std::string text, Callback<> onNext, TutorialPosition position, bool forceButton,
                               Object* mob, bool closeOnAnyClick) {
    auto* window = GUIManager::GetWindow<UITutorialInterface>();
    if (!window) return;
    // The actions run next may destroy the speaker; the Ref is then null, where the bare pointer
    // would dangle.
    Ref<Object> speaker = mob;
    // An action may show a line itself, whose script waits for that line's action in turn.
    while (window->nextAction || !window->OnNext.IsEmpty()) window->TakePending()();

    // Asked before onNext is moved from.
    const bool hasAction = bool(onNext);
    EventSystem::Renew(window->GetObject());  // a second tap on the button doesn't mean the next line
    ++window->linesShown;
    window->text->SetText(text);
    window->nextAction = std::move(onNext);
    window->nextButton->GetObject().SetActive(hasAction);
    // With text alone, neither a button nor a tap ends the line, so it is a caption. With
    // forceButton and no action, a tap ends it and it is none.
    window->SetClosesOnTap(closeOnAnyClick || (forceButton && !hasAction));
    window->SetCaption(!hasAction && !window->closesOnTap);
    // A CloseLater still waiting from the last line would take this one's action and close it.
    window->CloseCancel();
    window->Open();
    // Before the speaker, because AttachTail turns the strip according to the position.
    window->SetPosition(position);
    window->StartRoutine(window->justShown, OneFrame());
    StopMobTalking();
    window->ShowSpeaker(speaker);
}

// A line that only the script takes away is no window that the player, or a queue, could wait to see closed.
void UITutorialInterface::SetCaption(bool isCaption) {
    // Read before the flag changes: a caption that follows a caption sets nobody waiting free.
    const bool wasCaption = Has(WindowSettings::Secondary);
    SetSettings(isCaption ? Settings() | WindowSettings::Secondary : Settings() & ~WindowSettings::Secondary);
    // For whoever waits until no window is open, one has closed.
    if (isCaption && !wasCaption && IsOpened())
        for (const auto& condition : ExQueueConditions::GetElements(QueueConditions::Windows))
            condition->CallConditionModified();
}

// Tries the map first. An entity that can't speak there is reduced to its data, and the data to
// its prefab, for the portrait; a template passes both casts unchanged.
void UITutorialInterface::ShowSpeaker(Object* mob) {
    if (auto* entity = dynamic_cast<EntityBase*>(mob)) {
        if (entity->ViewObjectCreate() && !IsScreenDarkened()) {
            mobPanel->Deinit();
            mobPanel->GetObject().SetActive(false);
            AttachTail(entity->ViewGameObject());
            return StartMobTalking(entity);
        }
        mob = &entity->GetEntityData();
    }
    if (auto* kind = dynamic_cast<EntityData*>(mob)) mob = kind->Prefab();
    // Without a speaker the last one goes on; where there is none, the tail would point at nobody.
    if (!mob && !mobPanel->CurrentPrefab()) mob = mobPanel->PrefabDefault();
    // Also stops the routine that follows an earlier unit, which would go on moving the tail.
    AttachTail(nullptr);
    mobPanel->GetObject().SetActive(true);
    mobPanel->Init(dynamic_cast<SceneObject*>(mob));
}

void UITutorialInterface::SetPosition(TutorialPosition value) {
    // An unchanged position returns early and so keeps the sideways offset that Top or Bottom has
    // slid to.
    if (std::exchange(position, value) == value) return;
    Vector2 corner = CornerOf(position);
    // The pivot is on the left edge, so a scale of -1 flips the panel to the other side of its
    // anchor. The text and the button's picture are flipped a second time, which makes them
    // readable again.
    Vector3 mirror(corner.x > 0 ? -1 : 1, 1, 1);
    mainPanel->SetAnchors(Anchors::At(corner));
    text->GetObject().SetLocalScale(mirror);
    mainPanel->GetObject().SetLocalScale(mirror);
    nextButtonImage->SetLocalScale(mirror);
    // Sets the panel's edge on the screen's edge. With a pivot at 0.5 and a height of 200, y is
    // 100 at the lower corner and -100 at the upper one.
    mainPanel->SetAnchoredPosition({0, (mainPanel->Pivot().y - corner.y) * mainPanel->Size().y});
}

void UITutorialInterface::AttachTail(SceneObject* target) {
    tailRoutine.Stop();
    SceneObject &tip = tail->GetObject(), &strip = *tip.Parent();
    tip.SetActive(true);
    // The map lies above a panel at the lower edge.
    strip.SetLocalScale({1, target && CornerOf(position).y == 0 ? -1 : 1, 1});
    if (target) return StartRoutine(tailRoutine, FollowWithTail(target));
    // Only x comes from the portrait. This and the size undo what following a unit did to the
    // tail.
    tip.SetLocalPosition({strip.ToLocal(mobPanel->GetObject().Position()).x, tip.LocalPosition().y, 0});
    tail->SetSizeDelta(startTailSize);
}

Routine UITutorialInterface::FollowWithTail(Ref<SceneObject> target) {
    // The first step counts as a very long time, so that panel and tail start at their places and
    // don't slide in from those of the last line.
    for (float seconds = LongEnoughToArrive; target; seconds = Clock::Delta()) {
        PointTailAt(*target, seconds);
        co_await NextFrame();
    }
    co_await NextFrame();
    tail->GetObject().SetActive(false);
}

void UITutorialInterface::PointTailAt(const SceneObject& target, float seconds) {
    const Frame& strip = *tail->Parent();
    Vector2 onScreen = GUIManager::PositionConvert(target.Position(), CoordSpace::WorldSpace, CoordSpace::ScreenSpace);
    // Worked out anew at each call, because sliding the panel may shift the strip between the two.
    auto alongStrip = [&] { return strip.ScreenToLocal(onScreen).value_or(Vector2()).x; };

    if (position == TutorialPosition::Top || position == TutorialPosition::Bottom) {
        // How far the panel can slide before its right edge leaves the parent: 400 for a panel of
        // 600 in 1000.
        float room = std::max(0.f, mainPanel->Parent()->Size().x - mainPanel->Size().x);
        Vector2 place = mainPanel->AnchoredPosition();
        place.x = Lerp(place.x, Clamp(alongStrip(), 0.f, room), PanelSlideRate * seconds);
        mainPanel->SetAnchoredPosition(place);
    }

    // It shrinks away when the speaker is far to the side, or far above or below the screen.
    float x = alongStrip(), width = strip.Size().x;
    // On a strip 400 wide this is 1.5 at x = 200, 0.5 at either end and 0 at x = -100. The other
    // factor is 2 at mid-height, 1 at the screen's edges and 0 half a screen beyond. Sideways is
    // kept from going below 0, or two negative factors would give a full tail.
    float sideways = 1.5f - std::abs(2 * x / width - 1);
    float upright = 2 - std::abs(2 * onScreen.y / float(Screen::Size().y) - 1);
    float share = Clamp01(std::max(0.f, sideways) * upright);
    if (share < 0.5f) share = 0;

    SceneObject& tip = tail->GetObject();
    Vector3 place = tip.LocalPosition();
    tip.SetLocalPosition({Lerp(place.x, Clamp(x, 0.f, width), TailSlideRate * seconds), place.y, 0});
    tail->SetSizeDelta(Lerp(tail->SizeDelta(), startTailSize * share, TailGrowthRate * seconds));
}

void UITutorialInterface::StartMobTalking(const EntityBase* entity) {
    if (auto* unit = entity ? entity->GetViewComponent<UnitAppearance>() : nullptr)
        StartMobTalking(unit->Animator.Get());
}

void UITutorialInterface::StartMobTalking(Animator* animator) {
    // Before the state is read: the same unit may still be talking from the last line, and has to
    // be back in its idle state to start again.
    StopMobTalking();
    if (!animator || !animator->HasState(TalkState)) return;
    animator->Update(0);
    AnimatorStateInfo state = animator->CurrentState();
    if (std::ranges::none_of(IdleStates, [&](std::string_view idle) { return state.IsName(idle); })) return;
    activeAnimation = state.shortNameHash;
    activeUnit = animator;
    animator->Play(TalkState);
    animator->Update(0);
}

void UITutorialInterface::StopMobTalking() {
    Animator* unit = std::exchange(activeUnit, nullptr);
    // A unit that has meanwhile gone on to another state is left in it.
    if (unit && unit->CurrentState().IsName(TalkState)) unit->Play(activeAnimation);
}

void UITutorialInterface::StepAside(bool isAside) {
    if (instance) instance->dialogBubble->SetActive(!isAside);
}

void UITutorialInterface::Hide(bool weak) {
    if (IsOpen() && !(weak && instance->justShown)) instance->BeginClosing();
}

void UITutorialInterface::HideWith(ITutorialStageController& run) {
    if (!instance) return;
    // The same window serves one line after another, so the count tells them apart: 3 when this is
    // added and 4 when it runs means that a later line is up.
    run.Undo().Add(StaticType(), [window = instance, line = instance->linesShown] {
        if (window && window->linesShown == line) Hide();
    });
}

bool UITutorialInterface::IsMapInSight() {
    return std::ranges::all_of(Opened(), [](const WindowBase* window) {
        return !window || window == instance.Get() || window->Has(WindowSettings::Secondary);
    });
}

void UITutorialInterface::NextStep() {
    // Before the action, as this only begins the wait of two frames. If the action shows a next
    // line, that calls the closing off; in the reverse order the new line would be closed.
    Close();
    TakePending()();
}

void UITutorialInterface::SetClosesOnTap(bool value) {
    closesOnTap = value;
    if (value) {
        GameCamera::OnClick.AddOnce<&UITutorialInterface::OnClick>(this);
        EventSystem::OnClick.AddOnce<&UITutorialInterface::OnInterfaceClick>(this);
    } else {
        GameCamera::OnClick.Remove<&UITutorialInterface::OnClick>(this);
        EventSystem::OnClick.Remove<&UITutorialInterface::OnInterfaceClick>(this);
    }
}

// What a button opens may wait until no window is open, and this line is one.
void UITutorialInterface::OnInterfaceClick(const SceneObject& clicked) {
    // The panel's own parts are left out, as the Next button and OnPointerClick answer for those.
    if (!clicked.IsChildOf(GetObject())) OnClick();
}

void UITutorialInterface::OnTapRefused() {
    // A line that a tap ends needs no hint, and taps during a nod don't start another.
    if (!IsOpen() || closesOnTap || nodding) return;
    AudioController::Play("look_here");
    FloatingGUI::Beckon();
    StartRoutine(nodding, Nod());
}

// The size is the window's animator's.
Routine UITutorialInterface::Nod() {
    // The sine runs through a full turn in 0.6 seconds, and its absolute value makes two dips of
    // it, deepest at 0.15 and 0.45 seconds.
    constexpr float seconds = 0.6f, depth = 26, nods = 2;
    for (float passed = 0; passed < seconds; passed += Clock::Delta()) {
        const float down = std::abs(std::sin(passed / seconds * nods * std::numbers::pi_v<float>));
        dialogBubble->SetLocalPosition(dialogPosition - Vector3(0, depth * down, 0));
        co_await NextFrame();
    }
    dialogBubble->SetLocalPosition(dialogPosition);
}

// The camera doesn't hear of a tap on the panel itself.
void UITutorialInterface::OnPointerClick(PointerEvent&) {
    if (closesOnTap) OnClick();
}

// While all windows close, one of them may have led the script on to its next caption.
bool UITutorialInterface::TryClose() {
    // False in either case: the closing itself is left to CloseLater, which forces it.
    if (!justShown || !Has(WindowSettings::Secondary)) BeginClosing();
    return false;
}

void UITutorialInterface::BeginClosing() {
    // A wait under way isn't started again, so repeated calls don't put the closing off.
    if (!closeRoutine) StartRoutine(closeRoutine, CloseLater());
}

Routine UITutorialInterface::CloseLater() {
    co_await NextFrame();
    co_await NextFrame();
    // Cleared before Close, since OnClose calls CloseCancel, which would stop this very routine
    // before the pending action has run.
    closeRoutine = {};
    // Taken before Close, so that OnClose finds nothing to run, and run after it, so that a line
    // the action shows opens on a window that has finished closing.
    Pending pending = TakePending();
    Close(true);
    pending();
}

void UITutorialInterface::OnOpen() {
    CloseCancel();
    OnOpened.AddOnce<&UITutorialInterface::CheckWindow>(this);
    OnClosed.AddOnce<&UITutorialInterface::CheckWindow>(this);
    onTutorialOpen(*this);
    mobPanel->GetObject().SetActive(true);
    // A nod cut off halfway would leave the bubble too low.
    dialogBubble->SetLocalPosition(dialogPosition);
}

void UITutorialInterface::OnClose() {
    CloseCancel();
    StopMobTalking();
    OnOpened.Remove<&UITutorialInterface::CheckWindow>(this);
    OnClosed.Remove<&UITutorialInterface::CheckWindow>(this);
    SetClosesOnTap(false);
    // For a forced close that didn't come through CloseLater. It follows SetClosesOnTap, which
    // would otherwise take away the tap listeners of a line that the action shows.
    TakePending()();
    onTutorialClose(*this);
}

void UITutorialInterface::CheckWindow(WindowBase& window) {
    // The right edge moves in by 256 when a window opens and back to 0 when one closes; the left
    // and lower offsets are passed back unchanged.
    if (mainRect) mainRect->SetOffsets(mainRect->OffsetMin(), {window.IsOpened() ? -RoomForWindows : 0, 0});
}
