/*
 * Turns a drag on the map into a choice for the player. When the map asks for it, the selected
 * object gets a row of buttons that is keyed to this window; unless bubbles do the confirming, the
 * window opens too with its own two buttons. Either way the answer ends in the map's DragAccept or
 * DragCancel. The latest verdict on the place is kept in a flag, and the tick is greyed from it.
 * Storing asks first, then cancels the drag and moves the entity with its children.
 */
#include "ui_widgets/placement/UIConfirmAction.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "core/ExIcons.h"
#include "core/language/Language.h"
#include "economy/shop/ComponentShopData.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Text.h"
#include "state/entities/PlayerEntities.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/bubbles/BubbleButton.h"
#include "ui_widgets/placement/RowInReach.h"
#include "world/map/Map.h"
#include "world/objects/MapObject.h"

FIELDS(UIConfirmAction, CancelButton, ConfirmButton, Question, allowStorage, useConfirmationBubbles, rowMargins)

namespace {

// Above what the object shows of itself: a product that gets ready meanwhile must not hide the way out of the drag.
constexpr int RowPriority = 2;

void AcceptDrag() { Map::Instance()->DragAccept(false); }
void CancelDrag() { Map::Instance()->DragCancel(false); }

void FlipSelected() {
    if (IMapObject* object = Map::CurrentSelected()) object->SetFlipped(!object->IsFlipped(), true);
}

// What is still being placed hasn't been paid for.
bool CanBeStored(const MapObject& object) {
    EntityBase* entity = object.Entity();
    if (!object.Storeable() || entity->IsTemporary()) return false;
    auto* shop = entity->GetData<ComponentShopData>();
    // An object that no shop pack lists can't go into the storage.
    return shop && !shop->ShopPacks().empty();
}

void ShowAsRefused(const Bubble* button, bool refused) {
    if (Group* look = button ? button->GetObject().GetComponentBelow<Group>(true) : nullptr) look->SetGrey(refused);
}

// Buttons are larger than other bubbles, and their arc with them.
BubblePose ButtonPose(int index, int count) {
    // The default arc fits bubbles of scale 1. At a button scale of 1.5, a bubble meant for x = 40
    // moves to 60, so neighbours don't overlap.
    BubblePose pose = Bubbles::CalculateBubblePosition(index, count);
    pose.position *= Bubbles::GetPrefab(BubbleType::Button)->GetObject().LocalScale().x;
    return pose;
}

}

void UIConfirmAction::OnWake() {
    instance = this;
    Map::OnConfirmUIRequested.Add<&UIConfirmAction::UpdateConfirmUI>(this);
    Map::OnDragCellProgress.Add<&UIConfirmAction::OnPlaceJudged>(this);
}

void UIConfirmAction::Init(Callback<> onConfirm, Callback<> onCancel, const StringLocale& questionKey) {
    Question->SetText(questionKey.Text());
    Bind(*ConfirmButton, std::move(onConfirm));
    Bind(*CancelButton, std::move(onCancel));
}

void UIConfirmAction::Bind(Button& button, Callback<> action) {
    // The window is filled anew for every question, and a listener left from the last one would
    // run its action as well.
    button.RemoveAllListeners();
    button.AddListener({this, [this, action = std::move(action)] {
                            // Closing comes first so that the action may open this window again;
                            // closed afterwards, the new question would vanish at once.
                            Close();
                            action();
                        }});
}

void UIConfirmAction::UpdateConfirmUI(bool visible) {
    IMapObject* object = Map::CurrentSelected();
    if (!visible || !object) {
        Close();
        // The row is found through the object, so without a selected one only the window closes.
        if (object) HideBubbles(*object);
        return;
    }
    if (!useConfirmationBubbles) {
        Open();
        Init(Callback<>(AcceptDrag), Callback<>(CancelDrag), "replace");
    }
    // Shown beside the window as well, but then the row holds no more than flip and storage.
    ShowBubbles(*object);
}

void UIConfirmAction::ShowBubbles(IMapObject& object) {
    BubbleNode* node = Bubbles::GetBubbleNode(&object.GetSceneObject());
    if (!node) return;
    // The row of the drag before may still be leaving.
    if (BubbleGroup* shown = node->GroupFind(this); shown && !shown->IsRemoved()) return;

    BubbleGroup& row = *node->GroupAdd(this, RowPriority);
    // Left null when the window does the confirming; ShowAsRefused passes over a null button.
    tick = useConfirmationBubbles ? AddButton(row, Icons::ok, Callback<>(AcceptDrag)) : nullptr;
    if (object.IsFlipable()) AddButton(row, Icons::flip, Callback<>(FlipSelected));
    if (auto* stored = dynamic_cast<MapObject*>(&object); allowStorage && stored && CanBeStored(*stored))
        AddButton(row, Icons::storage, {stored, [this, stored] { AskToStore(*stored); }});
    cross = useConfirmationBubbles ? AddButton(row, Icons::cancel, Callback<>(CancelDrag)) : nullptr;
    // The place may have been judged before these buttons existed, so they take over the stored
    // verdict here.
    ShowVerdict();

    // At once: while they spread out, a tap meant for one would hit another.
    row.SetBubblePositions(ButtonPose);
    row.UpdatePositions(true);
    row.GetObject().AddComponent<RowInReach>().Init(object, rowMargins);
}

void UIConfirmAction::OnPlaceJudged(IMapObject&, const NodeArea&, bool isAllowed) {
    // Kept even while no row is shown, for the next one that is built.
    isPlaceAllowed = isAllowed;
    ShowVerdict();
}

// Nobody who is led by a lesson may call off what it has him place.
void UIConfirmAction::ShowVerdict() {
    ShowAsRefused(tick, !isPlaceAllowed);
    ShowAsRefused(cross, GameCamera::IsRestricted(GameCamera::Restrictions::UI));
}

void UIConfirmAction::HideBubbles(IMapObject& object) {
    // Forgotten before the group goes, since a row may linger while it leaves and a late verdict
    // must not repaint it.
    tick = cross = nullptr;
    if (BubbleNode* node = Bubbles::GetBubbleNode(&object.GetSceneObject())) node->GroupRemove(this);
}

Bubble* UIConfirmAction::AddButton(BubbleGroup& group, const Icons& icon, Callback<> action) {
    Bubble* bubble = ExBubbleIcon::Icon(&group, ExIcons::GetSprite(icon), BubbleType::Button);
    ExBubbleButton::AddOnClick(bubble, std::move(action));
    return bubble;
}

void UIConfirmAction::AskToStore(MapObject& object) {
    // The dialog can outlive the object, so a Ref is held and tested when the answer comes.
    Callback<> store{this, [this, object = Ref(&object)] {
                         if (object) AddEntityInStorage(*object);
                     }};
    // "No" doesn't lead back to the drag: it accepts it, just as the tick does.
    GUIController::ShowDialog(Language::Get("instorage_title"),
                              {GUIController::AddItemsList(Language::Get("instorage_text"), {}),
                               GUIController::AddButtonDefault(Language::Get("ok"), store),
                               GUIController::AddButtonRed(Language::Get("no"), Callback<>(AcceptDrag))});
}

void UIConfirmAction::AddEntityInStorage(MapObject& object) {
    // Taken before the drag is cancelled, because from there on only the entity is worked with,
    // and it may be gone by then.
    Ref<EntityBase> entity = object.Entity();
    Map::Instance()->DragCancel(true);
    if (entity) {
        PlayerEntities& entities = *PlayerEntities::Current();
        // The children are gathered before anything is stored, so the list that is walked below
        // can't change under the loop.
        auto children = entities.GetEntities([&](EntityBase& other) { return other.Parent() == entity; });
        entities.AddEntityInStorage(*entity, true);
        for (EntityBase* child : children) entities.AddEntityInStorage(*child, true);
    }
    Close();
}
