/*
 * Shows the icon of the group member that the object stands for, and leaves with a quick swelling
 * instead of the base class's hop. The picture it woke with is put back on despawning, since a
 * pooled object may stand for another member next time.
 */
#include "tourists/clickers/ClickerObjectIcon.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/tweens/StageTween.h"
#include "tourists/clickers/PrefabGroup.h"

FIELDS(ClickerObjectIcon, image)

void ClickerObjectIcon::Reset() {
    Base::Reset();
    cldr->size = {1, 1, 0.1f};
    GetObject().GetOrAddComponent<Billboard>();
    image = GetObject().GetComponentBelow<SpriteRenderer>(true);
    if (!image) image = &GetObject().AddComponent<SpriteRenderer>();
}

void ClickerObjectIcon::OnObjectCreated() {
    Base::OnObjectCreated();
    if (!image) image = GetObject().GetComponentBelow<SpriteRenderer>(true);
    if (image) wokeShowing = image->GetSprite();
}

void ClickerObjectIcon::OnInit() {
    Base::OnInit();
    if (image && Info) image->SetSprite(Info->Icon);
}

void ClickerObjectIcon::OnCollected() {
    // The last stage is 1.3 and not 0, so it vanishes while large, 0.02 seconds after the puff.
    Leave({Vector3(1), {1.2f, 0.9f, 1.2f}, Vector3(1.15f), Vector3(1.3f)}, 0.08f, 0.1f);
}

void ClickerObjectIcon::OnDespawned() {
    Base::OnDespawned();
    if (image) image->SetSprite(wokeShowing);
}
