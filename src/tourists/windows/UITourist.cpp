/*
 * Fills a window with one tourist's name, model, a random greeting and his open requests. Open
 * sets the target before OnOpen reads it, and the window closes when that tourist is destroyed.
 */
#include "tourists/windows/UITourist.h"

#include "core/collections/ExList.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"
#include "tourists/tourists/EntityTourist.h"
#include "tourists/windows/UITouristRequest.h"
#include "town/units/MobPrefabPool.h"
#include "ui/lists/GUIList.h"

FIELDS(UITourist, requestList, mobModel, mobName, mobMessage, messageTags)

bool UITourist::Open(EntityBase* entity) {
    auto* tourist = dynamic_cast<EntityTourist*>(entity);
    if (!tourist || tourist->IsGoingHome()) return false;
    return OpenFor(target, tourist);
}

void UITourist::OnOpen() {
    requestList->Clear();
    if (!target) return Close();
    heard.To<&Self::CloseAll>(target->OnThisEntityDestroy);
    mobName->SetText(target->Name());
    mobMessage->SetText(messageTags.empty() ? "" : ExList::GetRandom(messageTags).Text());
    mobModel->Init(target->GetEntityData().Prefab());

    int row = 0;
    for (const EntityTourist::Request& request : target->Requests())
        if (!request.IsComplete) requestList->GetItem<UITouristRequest>(row++)->Init(*target, &request);
    // One more row follows the open requests, with null for its request: after two open ones it is
    // row 2, and with none it is row 0.
    requestList->GetItem<UITouristRequest>(row)->Init(*target, nullptr);
}

void UITourist::OnAnimatorFinish() { mobModel->Deinit(); }
