/*
 * Fills one button for a tourist, either with a wish or, when Init gets no request, with the way
 * home. Both forms set the look and pass OnTap the action to run before the window above closes.
 * ShowWish looks for a spot once, while filling, and the colour, the capacity text and the tap all
 * rest on that result.
 */
#include "tourists/windows/UITouristRequest.h"

#include "camera/ExShow.h"
#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"
#include "state/entities/PlayerEntities.h"
#include "tourists/tourists/EntityTouristController.h"
#include "tourists/windows/UITourist.h"
#include "ui/requests/GUIController.h"

FIELDS(UITouristRequest, button, buttonImage, inactiveColor, leaveColor, text, icon, capacityText, tick)

static EntityBase* AsEntity(ITouristSpot* spot) { return dynamic_cast<EntityBase*>(spot); }

static void SendTo(EntityTourist& tourist, ITouristSpot& spot) {
    tourist.TakeQuest(dynamic_cast<ITouristTarget*>(&spot));
    const SceneObject* view = spot.ViewGameObject();
    if (GameCamera* camera = GameCamera::Instance(); camera && view) camera->Show(view->Position());
}

static void ShowOrSell(EntityData& kind) {
    const PlayerEntities* owned = PlayerEntities::Current();
    if (owned && !owned->GetEntities(&kind).empty()) ExShow::ShowObject(nullptr, &kind);
    else GUIController::ShowShop(&kind);
}

void UITouristRequest::Init(EntityTourist& tourist, const EntityTourist::Request* request) {
    GUIItem::Init();
    // Init can run again on the same button and OnTap adds a listener each time, so without this a
    // tap would also run the earlier actions.
    button->RemoveAllListeners();
    if (request) return ShowWish(tourist, *request);

    // The icon is that of the centre that owns him, or his own if he has no owner.
    const EntityBase& home = tourist.Owner() ? static_cast<EntityBase&>(*tourist.Owner()) : tourist;
    icon->SetSprite(home.GetEntityData().icon);
    text->SetText(Language::Get("leave"));
    buttonImage->SetColor(leaveColor);
    tick->SetActive(false);
    capacityText->GetObject().SetActive(false);
    OnTap({&tourist, [&tourist] { tourist.Leave(true); }});
}

void UITouristRequest::ShowWish(EntityTourist& tourist, const EntityTourist::Request& request) {
    EntityData* kind = request.Target;
    EntityTouristController* centre = tourist.Owner();
    text->SetText(kind ? Language::Get(kind->Name()) : "");
    icon->SetSprite(kind ? kind->icon.Get() : nullptr);

    // The search stops at the first spot with room, and then both point to it. With spots full,
    // open, full, both are the second; if all three are full, candidate is the third and free
    // stays null.
    Ref<ITouristSpot> candidate, free;
    if (const auto* info = centre ? centre->GetInfo(kind) : nullptr)
        for (ITouristSpot* spot : info->Existing) {
            auto* target = dynamic_cast<ITouristTarget*>(spot);
            if (!target) continue;
            candidate = spot;
            if (centre->IsSpotFull(*target)) continue;
            free = spot;
            break;
        }

    buttonImage->SetColor(free ? Color::White : inactiveColor);
    tick->SetActive(request.IsComplete);
    capacityText->GetObject().SetActive(candidate);
    // A candidate can only come from the centre's own info, so centre is not null here.
    if (candidate)
        capacityText->SetText(Format("{0}/{1}", centre->GetAttached(*candidate).size(),
                                     dynamic_cast<ITouristTarget&>(*candidate).GetCapacity()));

    // The cases are tried in order: a complete wish does nothing, a spot with room takes him, a
    // full one is shown, and with no spot at all the player is led to the kind he owns or to the
    // shop.
    OnTap({&tourist, [&tourist, candidate, free, kind = Ref<EntityData>(kind), isComplete = request.IsComplete] {
               if (isComplete) return;
               if (free) SendTo(tourist, *free);
               else if (candidate) ExShow::ShowObject(nullptr, AsEntity(candidate));
               else if (kind) ShowOrSell(*kind);
           }});
}

// The window closes last, also when the tourist has gone meanwhile.
void UITouristRequest::OnTap(Callback<> action) {
    button->AddListener({this, [this, action] {
                             action();
                             auto* window = GetObject().GetComponentAbove<UITourist>();
                             if (window && window->IsOpened()) window->Close();
                         }});
}
