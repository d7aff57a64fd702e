#include "ui_widgets/guide/BubbleDialog.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Frame.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/Text.h"
#include "quests/steps/ITutorialStageController.h"
#include "quests/steps/UndoList.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "world/objects/ComponentMapObjectData.h"

FIELDS(BubbleDialog, Text, Anims, NextButton, Raycaster, CameraTarget, MoveableBubble, kCenterForce)
METHODS(BubbleDialog, AnimatorFinish)

static constexpr std::string_view SpeechGroup = "dlg";
static constexpr float SpeechRemovalDelay = 0.01f;
// Within the slack it stays where it is, so that the text doesn't swim with every move of the camera.
static constexpr float SpeechSlack = 0.3f, SpeechSlideRate = 10;

EntityBase* BubbleDialog::GetTarget(EntityBase* target, const SceneObject* speaker) {
    auto speaks = [&](const EntityBase& entity) { return entity.GetEntityData().Prefab() == speaker; };
    if (!speaker || (target && speaks(*target))) return target;
    EntityBase* found = PlayerEntities::Active() ? PlayerEntities::Active()->GetEntity(speaks) : nullptr;
    return found ? found : target;
}

bool BubbleDialog::IsMetOnlyInWindows(const EntityData* speaker) {
    return speaker && !speaker->GetData<ComponentMapObjectData>();
}

BubbleDialog* BubbleDialog::Show(EntityBase* target, ITutorialStageController* owner, std::string text,
                                 bool closeOnAnyClick, bool showButton, Callback<> onNext) {
    if (!target) return nullptr;
    target->ViewObjectCreate();
    BubbleDialog* bubble =
        Show(target->GetBubbleNode(), owner, std::move(text), closeOnAnyClick, showButton, std::move(onNext));
    UITutorialInterface::StartMobTalking(target);
    return bubble;
}

BubbleDialog* BubbleDialog::Show(BubbleNode* node, ITutorialStageController* owner, std::string text,
                                 bool closeOnAnyClick, bool showButton, Callback<> onNext) {
    // Before the bubble is chosen: what the last line sets going may take that away, and its anchor too.
    Ref<BubbleNode> anchor = node;
    for (BubbleDialog* last; (last = Find(anchor)) && last->nextAction;) last->RunNext();
    if (!anchor) return nullptr;

    anchor->GetObject().SetActive(true);
    BubbleDialog* bubble = Find(anchor);
    if (!bubble) {
        bubble = Bubbles::BPrefab(UITutorialInterface::DialogBubblePrefab());
        if (!bubble) return nullptr;
        Bubbles::ShowCustom(anchor, SpeechGroup, {bubble});
    }
    bubble->Init(owner, std::move(text), closeOnAnyClick, showButton, std::move(onNext));
    if (GameCamera* camera = GameCamera::Instance(); camera && bubble->CameraTarget)
        camera->Follow(bubble->CameraTarget.Get());
    return bubble;
}

// One that is leaving its group can't be kept, and would take a new line with it.
BubbleDialog* BubbleDialog::Find(BubbleNode* node) {
    BubbleGroup* group = Bubbles::Get(node, SpeechGroup);
    return group && !group->IsRemoved() ? group->GetBubble<BubbleDialog>() : nullptr;
}

void BubbleDialog::Init(ITutorialStageController* owner, std::string text, bool closeOnAnyClick, bool showButton,
                        Callback<> onNext) {
    // An action may show a line itself, whose script waits for that line's action in turn.
    while (nextAction) RunNext();

    SetOwnerTutorial(owner);
    if (std::exchange(isClosing, false)) {
        Anims->Stop();
        Anims->Play("Show");
    }
    NextButton->SetActive(showButton);
    Raycaster->SetEnabled(showButton);
    EventSystem::Renew(GetObject());  // a second tap on the last line doesn't mean this one
    if (closeOnAnyClick) GameCamera::OnClick.AddOnce<&BubbleDialog::CloseOnAnyClick>(this);
    else GameCamera::OnClick.Remove<&BubbleDialog::CloseOnAnyClick>(this);
    Text->SetText(text);
    SetPosition(DesiredPosition());
    nextAction = std::move(onNext);
}

ITutorialStageController* BubbleDialog::OwnerTutorial() const { return ownerTutorial; }

void BubbleDialog::SetOwnerTutorial(ITutorialStageController* owner) {
    if (ownerTutorial) {
        ownerTutorial->OnStopEvent.Remove<&BubbleDialog::CloseWith>(this);
        ownerTutorial->Undo().Remove(this);
    }
    ownerTutorial = owner;
    if (!owner) return;
    owner->OnStopEvent.Add<&BubbleDialog::CloseWith>(this);
    owner->Undo().Add(this, [bubble = Ref<BubbleDialog>(this), ownerId = ownerTutorial.Id()] {
        if (bubble && bubble->ownerTutorial.Id() == ownerId) bubble->Close();
    });
}

void BubbleDialog::Hide(const ITutorialStageController* owner) {
    for (BubbleDialog* bubble : std::vector(opened.rbegin(), opened.rend()))
        if (bubble && (!owner || !bubble->ownerTutorial || bubble->ownerTutorial == owner)) bubble->Close();
}

void BubbleDialog::CloseWith(ITutorialStageController& owner) {
    if (ownerTutorial == &owner) Close();
}

void BubbleDialog::OnPointerClick(PointerEvent& event) {
    if (event.eligibleForClick) Close();
}

void BubbleDialog::Close() {
    if (std::exchange(isClosing, true)) return;
    UITutorialInterface::StopMobTalking();
    if (!GetObject().IsActiveInScene() || !Anims->Play("Hide")) AnimatorFinish();
    // Last, so that a next line in this bubble calls the closing off.
    RunNext();
}

void BubbleDialog::AnimatorFinish() {
    if (isClosing) Bubbles::Hide(Owner(), SpeechRemovalDelay);
}

// Hiding the object stops its clip halfway.
void BubbleDialog::OnEnable() {
    if (isClosing) Bubbles::Hide(Owner());
    else Anims->Play("Show");
}

void BubbleDialog::OnDestroy() {
    std::erase(opened, this);
    SetOwnerTutorial(nullptr);
    Base::OnDestroy();
    RunNext();
}

float BubbleDialog::DesiredPosition() const {
    Camera* camera = Camera::Main();
    return camera ? kCenterForce * (camera->WorldToViewport(GetObject().Position()).x - 0.5f) : 0;
}

void BubbleDialog::SetPosition(float value) {
    currentPos = Clamp(value, -0.5f, 0.5f);
    MoveableBubble->SetAnchoredPosition({-currentPos * MoveableBubble->Size().x, MoveableBubble->AnchoredPosition().y});
}

void BubbleDialog::OnFrame() {
    // The world is scaled by the screen's height, by which a line would fill an upright one from edge to edge.
    if (Camera* camera = Camera::Main()) GetObject().SetLocalScale(Vector3(std::min(1.f, camera->Aspect())));

    float desired = DesiredPosition();
    float excess = std::abs(desired - currentPos) - SpeechSlack;
    if (excess <= 0) return;
    SetPosition(Lerp(currentPos, desired, std::min(std::sqrt(excess), 1.f) * SpeechSlideRate * Clock::Delta()));
}
