/*
 * Shows one quest order as a row with marks, and takes the row through its leaving once the order
 * is claimed. Init binds the order and chooses the first marks, the manager's progress events
 * change them, and Check looks at the order each frame. Leaving sets isPlayAnim, which blocks
 * UIActiveQuest::Reset for the whole list. The clip's end, a tap or the time limit in Check
 * therefore leads to LeaveList, which clears the flag and asks for the rebuild.
 */
#include "game_steps/quests/UiActiveQuestButton.h"

#include "camera/GameCamera.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game_steps/quests/QuestsInterface.h"
#include "game_steps/quests/UIActiveQuest.h"
#include "presentation/effects/Effects.h"
#include "quests/lines/QuestActionsOrder.h"
#include "quests/lines/QuestData.h"
#include "quests/lines/QuestLogic.h"
#include "quests/lines/QuestManager.h"
#include "ui/counters/ResourceIndicator.h"
#include "ui/windows/GUIManager.h"

FIELDS(UiActiveQuestButton, image, button, indicatorDone, shineAnimation, indicatorUpdate, updateText, indicatorNew,
       anim)
METHODS(UiActiveQuestButton, HideAnimEnd)

static constexpr std::string_view hideClip = "HideAnimation";
static constexpr float pulseSeconds = 0.5f, longestHide = 3;

void UiActiveQuestButton::Init(QuestActionsOrder& order, bool isNew) {
    Init();
    isPlayAnim = false;
    image->SetSprite(order.OwnerQuest->icon);
    _questActionsOrder = &order;
    // The list is built anew several times before he looks at it: what is new stays so.
    HideMarks();
    indicatorDone->GetObject().SetActive(false);
    // Done goes before new: a quest that is both shows only the done mark, and ShowDone also takes
    // it off the list of new ones.
    if (IsComplete()) ShowDone();
    else if (isNew) ShowNew();
    // Comes after HideMarks, which switches off the shine that this may switch on again.
    ShowReady(IsReady());
    // Without this, a second Init on the same row would make one tap count twice.
    button->RemoveAllListeners();
    button->AddListener({this, [this] { OnClick(); }});
}

void UiActiveQuestButton::Deinit() {
    GUIItem::Deinit();
    heard.Stop();
    _questActionsOrder = nullptr;
}

void UiActiveQuestButton::OnEnable() {
    heard.To<&UiActiveQuestButton::OnProgress>(QuestManager::OnQuestUpdateProgress);
    heard.To<&UiActiveQuestButton::OnReady>(QuestManager::OnQuestProgressReady);
    StartRoutine(checking, Check());
}

void UiActiveQuestButton::OnClick() {
    // A tap counts as having looked at the quest, so it loses its new mark for later rebuilds too.
    HideIndicators();
    const bool isOver = !_questActionsOrder || _questActionsOrder->IsComplete;
    // A tap on a row that is already leaving cuts the clip short instead of opening a window.
    if (isOver && isPlayAnim) return LeaveList();
    // Its window would wait for theirs, and the tap would seem lost.
    GUIManager::CloseAllWindows();
    QuestsInterface::Show(_questActionsOrder, true);
}

// The marks

bool UiActiveQuestButton::IsComplete() const {
    // Null stages count as done, and so does an order without stages. This isn't the order's own
    // IsComplete, which is what starts the leaving.
    return _questActionsOrder && std::ranges::all_of(_questActionsOrder->Acts,
                                                     [](QuestActions* stage) { return !stage || stage->IsComplete(); });
}

// A load begins the objectives of past stages again, and these may find that one more could be paid for.
bool UiActiveQuestButton::IsReady() const {
    return _questActionsOrder && std::ranges::any_of(_questActionsOrder->Acts, [](QuestActions* stage) {
               return stage && std::ranges::any_of(stage->GetObjectives(), [](const QuestActions::Objective& line) {
                          return !line.IsComplete() && line.Owner && line.Owner->IsProgressReady();
                      });
           });
}

void UiActiveQuestButton::ShowDone() {
    indicatorNew->SetActive(false);
    UIActiveQuest::RemoveFromNew(_questActionsOrder ? _questActionsOrder->OwnerQuest.Get() : nullptr);
    indicatorUpdate->GetObject().SetActive(false);
    indicatorDone->GetObject().SetActive(true);
    indicatorDone->FinalPulse(pulseSeconds);
    shineAnimation->SetActive(true);
}

void UiActiveQuestButton::ShowNew() {
    indicatorNew->SetActive(true);
    shineAnimation->SetActive(true);
}

void UiActiveQuestButton::ShowReady(bool ready) {
    // False switches nothing off, because the new and done marks use the same shine.
    if (ready) shineAnimation->SetActive(true);
}

void UiActiveQuestButton::ShowUpdate() {
    indicatorNew->SetActive(false);
    // Progress also ends the state of being new; otherwise the next rebuild would show that mark
    // again.
    UIActiveQuest::RemoveFromNew(_questActionsOrder ? _questActionsOrder->OwnerQuest.Get() : nullptr);
    indicatorUpdate->GetObject().SetActive(true);
    indicatorDone->GetObject().SetActive(false);
    indicatorUpdate->FinalPulse(pulseSeconds);
}

// Leaves UIActiveQuest's list of new quests alone, unlike HideIndicators, and doesn't touch the
// done mark.
void UiActiveQuestButton::HideMarks() {
    indicatorUpdate->GetObject().SetActive(false);
    indicatorNew->SetActive(false);
    shineAnimation->SetActive(false);
}

void UiActiveQuestButton::HideIndicators() {
    HideMarks();
    UIActiveQuest::RemoveFromNew(_questActionsOrder ? _questActionsOrder->OwnerQuest.Get() : nullptr);
}

void UiActiveQuestButton::HideAllIndicators() {
    HideIndicators();
    indicatorDone->GetObject().SetActive(false);
}

bool UiActiveQuestButton::IsRunning(const QuestActions* stage) const {
    return stage && _questActionsOrder && _questActionsOrder->Active() == stage;
}

// Of what has moved on; where that is done or has no number, how many of all lines are done. Something may have begun
// that counts only later, as a building does.
static std::string ProgressOf(const QuestActions& stage, const QuestLogic& moved) {
    // Fetched once, so that the iterator and the end it is compared with belong to the same list.
    const auto lines = stage.GetObjectives();
    const auto line = std::ranges::find(lines, &moved, [](const auto& each) { return each.Owner.Get(); });
    double done = double(std::ranges::count_if(lines, &QuestActions::Objective::IsComplete));
    double all = double(lines.size());
    // If the moved line stands at 3 of 10, the text is "3/10". If it is finished or has a maximum
    // of 1, and two of four lines are done, the text is "2/4". A count of 0 gives the ellipsis
    // either way.
    if (line != lines.end() && line->MaxProgress > 1 && !line->IsComplete())
        done = line->Progress, all = line->MaxProgress;
    return done > 0 ? Format("{0}/{1}", done, all) : "…";
}

void UiActiveQuestButton::OnProgress(QuestActions* stage, QuestLogic& moved) {
    if (!IsRunning(stage)) return;
    // The step that finishes the last objective shows the done mark and no numbers.
    if (IsComplete()) return ShowDone();
    updateText->SetText(ProgressOf(*stage, moved));
    ShowUpdate();
}

void UiActiveQuestButton::OnReady(QuestActions* stage, QuestLogic&, bool) {
    // Readiness is worked out over all lines, since the event speaks of just one objective.
    if (IsRunning(stage)) ShowReady(IsReady());
}

// Leaving

Routine UiActiveQuestButton::Check() {
    for (;; co_await NextFrame()) {
        // OnQuestComplete alone isn't enough: HideAnim refuses while the row is inactive in the
        // scene, and this tries again on later frames.
        if (_questActionsOrder && _questActionsOrder->IsComplete) HideAnim();
        if (!anim->IsPlaying(hideClip)) continue;
        co_await Seconds(longestHide);
        // Normally the clip's end has cleared the flag by now. If it still holds after three
        // seconds, the row leaves anyway, or the list would stay blocked.
        if (isPlayAnim) LeaveList();
    }
}

void UiActiveQuestButton::HideAnim() {
    if (!GetObject().IsActiveInScene() || isPlayAnim || anim->IsPlaying(hideClip)) return;
    // Set before Play, because the fallback runs through LeaveList at once and has to find the
    // flag there to clear it.
    isPlayAnim = true;
    if (!anim->Play(hideClip)) HideAnimEnd();
}

void UiActiveQuestButton::HideAnimEnd() {
    // Goes from the interface camera to screen coordinates and from there into the game's world,
    // where the puff is played. Without either camera the puff is left out, but the row still
    // leaves.
    if (const Camera* camera = GUIManager::GetCamera(); camera && GameCamera::Instance())
        Effects::Play(GameCamera::PointScreen2World(Vector2(camera->WorldToScreen(GetObject().Position()))),
                      "WhitePuff");
    LeaveList();
}

void UiActiveQuestButton::LeaveList() {
    // Must come before ResetList: Reset returns early while any row has this flag.
    isPlayAnim = false;
    UIActiveQuest::ResetList();
}
