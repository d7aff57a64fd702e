#include "game_steps/guided/TutorialPrefabJobAction.h"

#include "core/time/Delay.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/producers/EntityFarm.h"
#include "game_steps/camera/TutorialActionCameraZoom.h"
#include "game_steps/dialogs/ExTutorialStageDialog.h"
#include "game_steps/economy/TutorialActionSelectReceipe.h"
#include "game_steps/guided/Guidance.h"
#include "game_steps/pointers/TutorialActionArrow.h"
#include "game_steps/targets/TutorialActionClearTarget.h"
#include "quests/steps/TutorialActionExecute.h"
#include "quests/steps/TutorialActionWait.h"
#include "quests/steps/TutorialBase.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemData.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui/windows/ITargetedWindow.h"
#include "ui_widgets/tiles/DragItemPrefab.h"
#include "windows/progress/UIProgressInterface.h"
#include "windows/recipes/RecipeRow.h"
#include "windows/recipes/UIFeedBase.h"

FIELDS(TutorialPrefabJobAction, Item, useSpeaker, TextTap, TextAction, TextFail, SpeakerObject, UnblockOpenPart,
       OneIsEnough, zoomLevel, RequiredActions, DoNotCloseWindow)

using Position = UITutorialInterface::TutorialPosition;

// Further ones are not kept in the picture together with the producer.
static constexpr float SharedViewReach = 8;

const std::vector<TypeSerialized>& TutorialPrefabJobAction::WindowsUsed() {
    static const std::vector<TypeSerialized> kinds{UIFeedBase::StaticType()};
    return kinds;
}

void TutorialPrefabJobAction::OnLoaded() {
    Base::OnLoaded();
    if (std::exchange(OneIsEnough, false)) RequiredActions = 1;
}

// The script

void TutorialPrefabJobAction::OnBegin() {
    isClosing = false;
    inTargets = Targets();
    FilterTargets();
    const int remaining = int(Targets().size());
    requiredTargetCount = RequiredActions >= 1 ? std::max(0, remaining - RequiredActions) : 0;
    if (requiredTargetCount >= remaining) return Complete();

    Guidance::GiveWayToOtherWindows(*this, {&ThisTurn(), [this] { PointAgain(); }});
    Listen<&Self::IsAwaited>(ComponentJobQueueData::NeedsNoRoom);
    Subscribe();
    AddStages();

    // The producers can be tapped all the time, also where a mistake has led.
    GameCamera::Allow(waitStage, GameCamera::Restrictions::None, {},
                      [this] { return GameCamera::Getters(inTargets.begin(), inTargets.end()); });
    Undo().Add(waitStage.Get(), [stage = waitStage] { GameCamera::Disallow(stage); });
    Listen<&Self::OnWindow>(GUIManager::OnWindowOpened);
    Listen<&Self::OnWindow>(GUIManager::OnWindowClosed);
    Listen<&Self::OnRecipeeDragEnd>(DragItemPrefab::OnDragEnd);
}

void TutorialPrefabJobAction::AddStages() {
    auto speak = [this](const StringLocale& text, Position position, const ExTutorialStageDialog::Manner& manner) {
        if (useSpeaker) ExTutorialStageDialog::AddDialog(*this, text, SpeakerObject, position, manner);
    };

    firstStage = &AddAction([this] {
        if (!CheckFailed()) RepeatInstructions();
    });
    if (UnblockOpenPart) AddAction([this] { AllowEverything(); });
    speak(TextTap, Position::OverHead, {.hideNextButton = !UnblockOpenPart, .doNotWait = UnblockOpenPart});
    AddStage<TutorialActionCameraZoom>().Zoom = zoomLevel;
    AddAction([this] { FollowAll(); });
    repeatStage = &ShowTapArrow();
    tapStage = &AddPause();
    if (UnblockOpenPart) AddAction([this] { GameCamera::Disallow(this); });

    auto& nextFrame = AddStage<TutorialActionWait>();
    nextFrame.Seconds = 0;
    repeatStageLater = &nextFrame;
    speak(TextAction, Position::TopRight, {.hideNextButton = true, .doNotWait = true});
    AddAction([this] { BeginWithMarked(); });
    ShowInterfaceLogic();
    waitStage = &AddPause();
    AddPause();

    failStage = &AddStage<TutorialActionClearTarget>();
    AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::Hide);
    if (!DoNotCloseWindow) AddAction([this] { CloseUsedWindows(); });
    speak(TextFail, Position::OverHead, {.hideNextButton = true, .doNotWait = DoNotCloseWindow});
    AddAction([this] { TryAgain(); });
}

TutorialStage& TutorialPrefabJobAction::AddAction(std::function<void()> action) {
    auto& stage = AddStage<TutorialActionExecute>();
    stage.Action = {this, std::move(action)};
    return stage;
}

// An animal's wish stands over its head, and the arrow above that.
TutorialStage& TutorialPrefabJobAction::ShowTapArrow() {
    const bool isAnimal = !Targets().empty() && dynamic_cast<EntityAnimal*>(Targets().front().Get());
    const Vector3 side = isAnimal ? AxisUp * 2.4f : AxisUp;
    return AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::FirstEntity, side);
}

void TutorialPrefabJobAction::ShowInterfaceLogic() {
    AddStage<TutorialActionSelectReceipe>().Data = Item;
    AddStage<TutorialActionArrow>().Set(TutorialActionArrow::Mode::UI2Entity);
}

void TutorialPrefabJobAction::OnEnd() {
    Guidance::Clear(*this);
    Targets() = std::exchange(inTargets, {});
    GameCamera::UpdateRestrictions(TargetsKey());
    jobs.clear();
    if (!DoNotCloseWindow) GUIManager::CloseAllWindows();
}

// Targets

void TutorialPrefabJobAction::FilterTargets() {
    jobs.clear();
    TargetList& targets = Targets() = inTargets;
    for (size_t i = targets.size(); i-- > 0;) {
        ComponentJobQueueData* queue = Guidance::QueueOf(targets[i]);
        if (queue && !CheckComplete(*queue)) jobs.push_back(queue);
        else targets.erase(targets.begin() + std::ptrdiff_t(i));
    }
    GameCamera::UpdateRestrictions(TargetsKey());
}

// The hand shows the way of the drag, and fields take nothing before the one that was tapped.
void TutorialPrefabJobAction::BeginWithMarked() {
    const UIFeedBase* sheet = UIFeedBase::CurrentFeedWindow();
    const EntityBase* marked = sheet ? sheet->Target() : nullptr;
    TargetList& targets = Targets();
    auto found = std::ranges::find(targets, marked, &Ref<EntityBase>::Get);
    if (marked && found != targets.end()) std::rotate(targets.begin(), found, found + 1);
}

// Where he may do anything, he has read the line already.
void TutorialPrefabJobAction::PointAgain() {
    if (!IsComplete() && CurrentStage() == tapStage) StateChange(UnblockOpenPart ? repeatStage : firstStage);
}

void TutorialPrefabJobAction::FollowAll() {
    GameCamera* camera = GameCamera::Instance();
    SceneObject* producer = !Targets().empty() && Targets().front() ? Targets().front()->ViewGameObject() : nullptr;
    if (!camera || !producer) return;
    GameCamera::Targets followed;
    if (camera->IsShowing()) followed = camera->CurrentShowTargets();
    std::erase_if(followed, [&](const SceneObject* other) {
        return !other || other == producer || glm::distance(other->Position(), producer->Position()) > SharedViewReach;
    });
    followed.push_back(producer);
    camera->Follow(std::move(followed));
}

void TutorialPrefabJobAction::AllowEverything() const { GameCamera::Allow(this, GameCamera::Restrictions::Everything); }

bool TutorialPrefabJobAction::IsRightTargeted(const WindowBase& window) {
    const auto* targeted = dynamic_cast<const ITargetedWindow*>(&window);
    if (!targeted) return true;
    if (window.IsOpened() && !IsOffered(window)) return false;
    return std::ranges::any_of(targeted->GetTargets(), [&](EntityBase* target) {
        return target && std::ranges::count(Targets(), target, &Ref<EntityBase>::Get) > 0;
    });
}

// Its window serves all the fields, but with what the tapped one needs: with seeds if that is bare.
bool TutorialPrefabJobAction::IsOffered(const WindowBase& window) const {
    const auto* sheet = dynamic_cast<const UIFeedBase*>(&window);
    if (!sheet || !dynamic_cast<const EntityFarm*>(sheet->Target())) return true;
    const auto tiles = sheet->RecipeItems().Tiles();
    return TakesBasket() == (std::ranges::count(tiles, UIFeedBase::BasketId, &DragItemPrefab::EntryID) > 0);
}

// Windows

static bool IsUsed(const WindowBase& window) {
    return std::ranges::any_of(TutorialPrefabJobAction::WindowsUsed(),
                               [&](const TypeSerialized& kind) { return window.DynamicType().IsA(*kind.Type()); });
}

bool TutorialPrefabJobAction::CheckFailed() {
    for (const TypeSerialized& kind : WindowsUsed() | std::views::reverse)
        for (const WindowBase* window : GUIManager::GetWindows(*kind.Type()))
            if (window->IsOpened() && IsRightTargeted(*window)) return false;
    return true;
}

void TutorialPrefabJobAction::OnWindow(WindowBase& window) {
    if (dynamic_cast<const UIProgressInterface*>(&window)) return OnTimer(window);
    if (IsComplete() || isClosing) return;
    if (!IsUsed(window)) {
        // The answer to a question, such as that for missing goods, decides what became of the drag.
        if (Guidance::IsOtherWindow(window) && !Guidance::IsOtherWindowOpen()) CheckLater();
        return;
    }
    if (window.IsOpened() && !IsOffered(window)) return CloseUseless(window);
    const uint32_t begun = Phase();
    if (!IsRightTargeted(window) || CheckWindow() || !IsStillIn(begun)) return;
    GameCamera::Disallow(this);
    StateChange(CheckFailed() ? failStage : repeatStageLater);
}

// How long a fed animal still needs stands where she speaks, beside the sheet that tells what is left to do. A field
// that is sown has nothing but its timer, which silences her.
void TutorialPrefabJobAction::OnTimer(WindowBase& window) {
    const bool isBeside = window.Has(WindowSettings::Secondary);
    UITutorialInterface::StepAside(window.IsOpened() && isBeside);
    if (window.IsOpened() && !isBeside) CloseUseless(window, {&ThisTurn(), [this] { PointAgain(); }});
}

// While he is led nothing on it takes a touch, not even its cross. The end of a sheet leads him back by itself.
void TutorialPrefabJobAction::CloseUseless(WindowBase& window, const Callback<>& onClosed) {
    if (!GameCamera::IsRestricted(GameCamera::Restrictions::UI)) return;
    Delay::Call({&ThisTurn(), [sheet = Ref<WindowBase>(&window), onClosed] {
                     if (sheet) sheet->Close();
                     onClosed();
                 }});
}

// What the drag has brought is known only when everybody has heard of its end. By then the window may have been
// filled anew, and be pointed at again.
void TutorialPrefabJobAction::CheckLater() {
    Delay::Call({&ThisTurn(), [this] {
                     const int index = StageIndex();
                     if (index >= IndexOf(repeatStageLater) && index < IndexOf(waitStage)) CheckLater();
                     else CheckWindow();
                 }});
}

bool TutorialPrefabJobAction::CheckWindow() {
    if (!IsWaiting()) return false;
    if (Guidance::IsOtherWindowOpen()) return true;
    const uint32_t begun = Phase();
    if (!CheckConditions() && IsStillIn(begun)) Fail();
    return true;
}

void TutorialPrefabJobAction::CloseUsedWindows() {
    // Else nobody would be there to speak, and no window would be theirs.
    FilterTargets();
    isClosing = true;
    Finally closed([this] { isClosing = false; });
    for (const TypeSerialized& kind : WindowsUsed())
        for (WindowBase* window : GUIManager::GetWindows(*kind.Type()))
            if (window->IsOpened() && IsRightTargeted(*window)) window->Close();
}

// The outcome

bool TutorialPrefabJobAction::IsAwaited(const ComponentJobQueueData& queue) {
    return !IsComplete() && std::ranges::count(jobs, &queue, &Ref<ComponentJobQueueData>::Get) > 0;
}

void TutorialPrefabJobAction::OnAction(ComponentJobQueueData& queue) {
    if (!IsAwaited(queue)) return;
    FloatingGUI::Hide(Root());
    const uint32_t begun = Phase();
    if (CheckConditions() || !IsStillIn(begun) || !CheckFailed() || Guidance::IsOtherWindowOpen()) return;
    // It took no window, as a tap on a ready building does, and so none will tell of its end.
    FilterTargets();
    if (int(Targets().size()) <= requiredTargetCount) Succeed();
    else StateChange(repeatStage);
}

bool TutorialPrefabJobAction::CheckConditions() {
    for (ComponentJobQueueData* queue : jobs | std::views::reverse)
        if (queue && !CheckComplete(*queue)) return false;
    const uint32_t begun = Phase();
    if (!DoNotCloseWindow) GUIManager::CloseAllWindows();
    if (IsStillIn(begun)) Complete();
    return true;
}

void TutorialPrefabJobAction::Fail() {
    const bool isWindowOpen = !CheckFailed();
    FilterTargets();
    if (int(Targets().size()) <= requiredTargetCount) return Succeed();
    // An action counts only when its window is closed: this may end the step, or come back here.
    if (isWindowOpen) GUIManager::CloseAllWindows();
    if (!IsWaiting()) return;
    TutorialJobActionFail(InstanceName());
    if (IsWaiting()) StateChange(failStage);
}

void TutorialPrefabJobAction::Succeed() {
    const uint32_t begun = Phase();
    TutorialJobActionSuccess(InstanceName(), int(Targets().size()));
    if (IsStillIn(begun)) Complete();
}

void TutorialPrefabJobAction::TryAgain() {
    FilterTargets();
    if (int(Targets().size()) <= requiredTargetCount) return Succeed();
    FollowAll();
    if (UnblockOpenPart) AllowEverything();
    StateChange(repeatStage);
}
