#include "town/units/FingerRoom.h"

#include "camera/GroundGeometry.h"
#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/Bubbles.h"
#include "engine/draw/Camera.h"
#include "engine/object/Fields.h"
#include "engine/scene/BoxCollider.h"
#include "engine/system/Screen.h"
#include "engine/ui/GraphicRaycaster.h"
#include "entities/characters/EntityNPC.h"
#include "state/entities/EntityView.h"
#include "ui/pointers/FloatingGUI.h"

FIELDS(FingerRoom)

void FingerRoom::OnWake() {
    box = GetComponent<BoxCollider>();
    if (box) ownSize = box->size;
}

void FingerRoom::OnLateFrame() {
    if (!box) return;
    const float wanted = Wanted();
    box->size = {std::max(ownSize.x, wanted), ownSize.y, std::max(ownSize.z, wanted)};
}

bool FingerRoom::HasBubble() const {
    const SceneObject* anchor = GetObject().FindChild(Bubbles::BubbleNodeName);
    const BubbleNode* bubbles = anchor && anchor->IsActive() ? anchor->GetComponent<BubbleNode>() : nullptr;
    return bubbles && bubbles->GroupGetActive();
}

// His bubble goes while he walks, and the player still means him.
bool FingerRoom::IsAsking() const {
    const auto* view = GetComponent<EntityView>();
    const auto* character = dynamic_cast<const EntityNPC*>(view ? view->Entity() : nullptr);
    return character && character->IsWaitingForQuest();
}

// The length of a side. The camera looks along the diagonal, which is as wide as the finger.
float FingerRoom::Wanted() const {
    // He walks up by himself, while the player may mean what lies behind him.
    constexpr float mostUnlessShown = 1.2f;
    const bool isPointedAt = FloatingGUI::PointsAt(GetObject());
    const Camera* camera = isPointedAt || HasBubble() || IsAsking() ? GroundGeometry::GetCamera() : nullptr;
    if (!camera) return 0;
    const float unitsPerPixel = 2 * camera->orthographicSize / float(Screen::Size().y);
    const float side = GraphicRaycaster::FingerSize() * unitsPerPixel / std::numbers::sqrt2_v<float>;
    return isPointedAt ? side : std::min(side, mostUnlessShown);
}
