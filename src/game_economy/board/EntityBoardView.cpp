#include "game_economy/board/EntityBoardView.h"

#include "camera/GameCamera.h"
#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "entities/characters/EntityNPC.h"
#include "game_economy/board/BoardTaskView.h"
#include "game_economy/board/EntityBoard.h"
#include "game_economy/vehicles/DeliveryWagon.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/EntityView.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/clickers/ClickerObjectBase.h"

FIELDS(EntityBoardView, tasks, animator, driver)

void EntityBoardView::Init(EntityBase* entity, EntityData&) {
    owner = dynamic_cast<EntityBoard*>(entity);
    if (!owner) return;
    PlayerItems::Current()->ItemsUpdatedEvent.Add<&EntityBoardView::Refresh>(this);
    owner->OnRepaired.Add<&EntityBoardView::OnOpened>(this);
    owner->OnGenerateTasks.Add<&EntityBoardView::Refresh>(this);
    owner->OnQuestComplete.Add<&EntityBoardView::OnQuestComplete>(this);
    owner->OnQuestRejected.Add<&EntityBoardView::Refresh>(this);
    owner->OnAvailable.Add<&EntityBoardView::OnReturnEvent>(this);
    owner->OnBeforeCollectReward.Add<&EntityBoardView::DoBeforeCollect>(this);
    owner->OnCollectReward.Add<&EntityBoardView::OnCollected>(this);
    owner->OnAdsWatched.Add<&EntityBoardView::PlayAdsEffect>(this);
    Refresh();
    ChangeStayAnimation();

    driverKind = EntityDatabase::Instance()[driver];
    if (driverKind) {
        shownDriver = owner->Controller()->GetEntity(driverKind);
        if (shownDriver) SaveDriver(*shownDriver);
        EntityBase::OnEntityCreate.Add<&EntityBoardView::SaveDriver>(this);
        EntityBase::OnEntityDestroy.Add<&EntityBoardView::RemoveDriver>(this);
    }
    if (owner->GotRewards()) RemoveDriverView();
}

void EntityBoardView::Refresh() {
    if (!owner) return;
    for (size_t i = 0; i < tasks.size(); ++i) {
        BoardTaskView* picture = tasks[i];
        if (!picture) continue;
        const QuestInfo* order = i < owner->Tasks.size() ? owner->Tasks[i].get() : nullptr;
        const bool isShown = order && !order->Tasks.empty() &&
                             (order->State == QuestState::Active || order->State == QuestState::Complete);
        picture->GetObject().SetActive(isShown);
        if (isShown) picture->SetReady(order->time <= 0 && order->Ready());
    }
}

void EntityBoardView::FadeTo(std::string_view state) {
    constexpr float seconds = 0.2f;
    if (animator) animator->CrossFadeInFixedTime(state, seconds);
}

void EntityBoardView::ChangeStayAnimation() { FadeTo(owner->GotRewards() ? "stay_produkt" : "stay"); }

// The driver

Vector3 EntityBoardView::GetDriverPosition() const { return GetObject().Position() + Vector3(0, 0, 4); }

// One that this view makes itself is not known yet when his creation is told.
void EntityBoardView::SaveDriver(EntityBase& entity) {
    if (shownDriver && &entity.GetEntityData() == driverKind)
        shownDriver->OnThisVisibilityConfirm.AddOnce<&EntityBoardView::DisableDriver>(this);
}

void EntityBoardView::RemoveDriver(EntityBase& entity, bool) {
    if (&entity != shownDriver) return;
    entity.OnThisVisibilityConfirm.Remove<&EntityBoardView::DisableDriver>(this);
    shownDriver = nullptr;
}

// After a load he gets his view later than the board, also while pay is still waiting.
bool EntityBoardView::DisableDriver(EntityBase&) {
    return !isDriverAway && owner && owner->IsRepaired() && owner->IsAvailable();
}

void EntityBoardView::RemoveDriverView() {
    isDriverAway = true;
    if (!shownDriver || !shownDriver->ViewObject()) return;
    ClickerObjectBase::PlayPuff(shownDriver->Position());
    shownDriver->ViewObjectDestroy();
}

bool EntityBoardView::ShowDriver() {
    isDriverAway = false;
    shownDriver->SetViewObjectWorldPosition(GetDriverPosition());
    return shownDriver->ViewObjectCreate();
}

void EntityBoardView::CreateDriver() {
    if (!shownDriver && driverKind && owner) shownDriver = EntityBase::Create(driverKind, {}, 0, owner->Controller());
    if (!shownDriver || !ShowDriver()) return;
    if (auto* person = dynamic_cast<EntityNPC*>(shownDriver.Get())) person->PlayHello();
    ClickerObjectBase::PlayPuff(shownDriver->Position());
}

// What the board tells

// A locked board has no driver, and nothing else would bring him before the first pay.
void EntityBoardView::OnOpened() {
    Refresh();
    CreateDriver();
}

bool EntityBoardView::IsPaidFromWagon() const { return dynamic_cast<DeliveryWagon*>(owner->Vehicle.Get()); }

void EntityBoardView::DoBeforeCollect() {
    if (!IsPaidFromWagon()) PlayerItems::EffectDelayBegin();
}

void EntityBoardView::OnCollected(bool success) {
    PlayerItems::EffectStack gains;
    if (!IsPaidFromWagon()) gains = PlayerItems::EffectDelayEnd();
    if (success) StartRoutine(Collect(std::move(gains)));
}

Routine EntityBoardView::Collect(PlayerItems::EffectStack gains) {
    constexpr float untilGains = 0.3f, untilDriver = 1.5f;
    FadeTo("stay_give");
    for (auto& gain : gains) gain.Object = &GetObject();
    co_await Seconds(untilGains);
    PlayerItems::EffectDelayExecute(std::move(gains));
    co_await Seconds(untilDriver);
    CreateDriver();
}

void EntityBoardView::OnQuestComplete() {
    Refresh();
    RemoveDriverView();
}

// Where pay comes at once, the driver could not return with it: the vehicle was away.
void EntityBoardView::OnReturnEvent() {
    ChangeStayAnimation();
    Refresh();
    if (!owner->GotRewards() && !(shownDriver && shownDriver->ViewObject())) CreateDriver();
}

void EntityBoardView::PlayAdsEffect(const Callback<>& action) {
    constexpr float sceneSeconds = 2.5f;
    auto* animations = shownDriver ? shownDriver->GetData<ComponentAnimatorData>() : nullptr;
    if (!animations || !ShowDriver()) return action();
    if (auto* person = dynamic_cast<EntityNPC*>(shownDriver.Get())) person->StopMoving();
    if (GameCamera* camera = GameCamera::Instance()) {
        camera->Show(shownDriver->Position());
        camera->Zoom(GameCamera::ZoomLevel::Close);
    }
    animations->SwitchToState("Cinematic5");
    CallTimeout([action] { action(); }, sceneSeconds);
}
