/*
 * Links the shop, the roads and the question before a deletion. A purchase that belongs to a known
 * road opens that road's edit mode and tries to lay a first point. A road in delete mode gets a
 * bubble over its current point; a click on it opens the question, and only the confirmation
 * starts the road's Delete. While the question is open, isDeleteMode keeps presses from hiding the
 * bubble.
 */
#include "town/roads/RoadsView.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "camera/sound/Sound.h"
#include "camera/sound/SoundManager.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/construction/EntityBuilder.h"
#include "state/player/Player.h"
#include "town/roads/RoadBase.h"
#include "ui_widgets/bubbles/BubbleButton.h"
#include "ui_widgets/placement/UIConfirmAction.h"
#include "world/map/Map.h"
#include "world/objects/SelectionHighlight.h"

FIELDS(RoadsView, deleteRoadTag, deleteSprite, BubbleNode)

static constexpr const char* DeleteBubble = "del";
static constexpr float BubbleHeight = 2;

void RoadsView::OnWake() {
    instance = this;
    for (RoadBase* road : GetObject().GetComponentsBelow<RoadBase>()) roads.push_back(road);
    GameCamera::OnClickBeginCharge.Add<&RoadsView::OnClickBeginCharge>(this);
    Player::OnBeforeLoad.Add<&RoadsView::Reset>(this);
    RoadBase::OnRoadBuyed.Add<&RoadsView::OnBought>(this);
    RoadBase::OnDeleteModeActivated.Add<&RoadsView::DeleteModeActivated>(this);
    EntityBuilder::OnStartBuild.Add<&RoadsView::OnStartEditMode>(this);
}

bool RoadsView::OnStartEditMode(EntityData& kind, Vector3 position) {
    // False comes only once one of these roads has begun its editing; every other purchase gets
    // true.
    if (!Player::IsAtHome()) return true;
    auto road = std::ranges::find_if(roads, [&](const RoadBase* known) { return known && known->roadEntity == &kind; });
    if (road == roads.end()) return true;
    (*road)->EditModeOn();
    (*road)->TryCreatePoint(position);
    return false;
}

void RoadsView::OnBought(int pointCount) {
    if (Sound* purchase = SoundManager::SoundPurchase(); purchase && pointCount > 0) purchase->Play();
}

void RoadsView::DeleteModeActivated(RoadBase& road) {
    deletedRoad = &road;
    BubbleNode->GetObject().SetPosition(road.CurrentPoint()->PointToWorld3D() + AxisUp * BubbleHeight);
    Bubble* button = ExBubbleIcon::Icon(BubbleNode->GroupAdd(DeleteBubble), deleteSprite, BubbleType::Button);
    ExBubbleButton::AddOnClick(button, {this, [this] { AskToDelete(); }});
}

void RoadsView::AskToDelete() {
    auto* question = WindowBase::Open<UIConfirmAction>();
    // Without an opened window nothing would call DeleteModeOff, and the flag would keep presses
    // from hiding the bubble.
    if (!question || !question->IsOpened()) return;
    isDeleteMode = true;
    question->Init({this,
                    [this] {
                        // The road may be gone by the time the player answers.
                        if (deletedRoad) StartRoutine(deletedRoad->Delete());
                    }},
                   {}, deleteRoadTag);
    question->OnThisClosed.AddOnce<&RoadsView::DeleteModeOff>(this);
}

void RoadsView::DeleteModeOff() {
    UIConfirmAction::Instance()->OnThisClosed.Remove<&RoadsView::DeleteModeOff>(this);
    isDeleteMode = false;
    HideOffer();
}

// Another farm comes, or this one anew.
void RoadsView::Reset() {
    // The question's closing brings DeleteModeOff; HideOffer below also serves a bubble that
    // hasn't been clicked yet.
    if (isDeleteMode) UIConfirmAction::Instance()->Close(true);
    HideOffer();
}

// So every press may grow long.
bool RoadsView::OnClickBeginCharge() {
    const SceneObject* pressed = Map::GetScreenPointObject();
    // A press on the bubble must not hide it, or its button would be gone before the click.
    if (!isDeleteMode && !(pressed && pressed->IsChildOf(BubbleNode->GetObject()))) HideOffer();
    return true;
}

void RoadsView::HideOffer() {
    BubbleNode->GroupRemove(DeleteBubble);
    if (auto* highlight = SelectionHighlight::Instance()) highlight->Hide();
}
