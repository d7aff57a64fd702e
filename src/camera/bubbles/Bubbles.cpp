/*
 * Finds or makes the anchor of an object, hands out templates, and shows, looks up and removes the
 * groups of an anchor. Static calls reach the service through one instance, which is searched for
 * in the scenes when none is known. Arc positions and the table of templates by class are worked
 * out on first use and then kept. The groups themselves live in BubbleNode, to which showing and
 * hiding are passed on.
 */
#include "camera/bubbles/Bubbles.h"

#include "camera/GameCamera.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/IObjectGetter.h"
#include "core/ISizeDefine.h"
#include "core/IconManager.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Log.h"
#include "presentation/behaviours/Billboard.h"
#include "ui/windows/GUIManager.h"

FIELDS(Bubbles, bubblePos, bubbleX, bubbleY, bubbleRotation, BubbleScale, defaultBubbleNodePosition, bubblesByEnum,
       prefabs, guiGroup)

static constexpr float NearestScale = 0.8f, ScalePerZoom = 1.4f;
static constexpr float Headroom = 0.2f;

// A height of 1.5 puts the anchor 1.7 above the root's position.
static Vector3 Above(const ISizeDefine& sized) { return AxisUp * (sized.Size().y + Headroom); }

static SceneObject& CreateAnchorObject(SceneObject& root, Vector3 offset) {
    SceneObject& anchor = SceneObject::Create(Bubbles::BubbleNodeName, &root);
    // A root that is about to pop in has no size yet, and no point of the world can be told in its space.
    Vector3 scale = root.WorldScale();
    // The dot product is the squared length, so an even scale below about 0.018 counts as no size.
    // The offset is then taken in the root's own space.
    if (glm::dot(scale, scale) > 0.001f) anchor.SetPosition(root.Position() + offset);
    else anchor.SetLocalPosition(offset);
    return anchor;
}

void Bubbles::OnWake() {
    instance = this;
    BubbleNode::SetGlobalHidden(false);  // the interface that had hidden them may have gone with its scene
    GUIManager::OnUIVisibilityChanged.AddOnce<&Bubbles::OnUIVisibilityChanged>(this);
}

void Bubbles::OnUIVisibilityChanged(const std::string& part, bool isVisible) {
    if (part == guiGroup) BubbleNode::SetGlobalHidden(!isVisible);
}

Bubbles* Bubbles::Instance() {
    if (!instance) instance = Scenes::Find<Bubbles>();
    return instance;
}

float Bubbles::GetBubblesScale() {
    GameCamera* camera = GameCamera::Instance();
    // A zoom of 0.5 gives 0.8 + 0.5 * 1.4 = 1.5, before the service's own factor and the
    // subscribers change it. A negative zoom counts as 0.
    float scale = NearestScale + (camera ? std::max(0.f, camera->GetZoom()) : 0) * ScalePerZoom;
    if (instance) scale *= instance->BubbleScale;
    ModifyBubbleScale(scale);
    return scale;
}

BubblePose Bubbles::CalculateBubblePosition(int index, int count) {
    if (!Instance()) return {};
    // Kept for each pair of index and count, so a formula changed later doesn't alter a pose that
    // was asked for before.
    auto [entry, isNew] = instance->cachedBubblePositions.try_emplace({index, count});
    if (isNew) entry->second = instance->Evaluate(index, count);
    return entry->second;
}

BubblePose Bubbles::Evaluate(int index, int count) const {
    std::array<Expression::Arg, 3> args{{{"i", index}, {"C", count}, {"pos", 0}}};
    // The first formula fills in "pos" for the other three. By default bubble 0 of 3 gets pos -1,
    // hence x of about -0.68, y of about -0.12 and a rotation of -20.
    args[2].Value = bubblePos.Evaluate(args);
    return {{float(bubbleX.Evaluate(args)), float(bubbleY.Evaluate(args))}, float(bubbleRotation.Evaluate(args))};
}

BubbleNode* Bubbles::GetBubbleNode(SceneObject* root, Vector3 offset) {
    if (!root) return nullptr;
    // The root may be the anchor itself; looking for a child then would nest a second anchor in
    // it.
    SceneObject* anchor = root->Name() == BubbleNodeName ? root : root->FindChild(BubbleNodeName);
    if (!anchor) anchor = &CreateAnchorObject(*root, offset);
    // With an anchor that exists already the offset is ignored. One that came without the
    // component gets it here, together with its billboard.
    if (auto* node = anchor->GetComponent<BubbleNode>()) return node;
    anchor->GetOrAddComponent<Billboard>();
    return &anchor->AddComponent<BubbleNode>();
}

BubbleNode* Bubbles::GetBubbleNode(SceneObject* root) {
    if (!root || !Instance()) return nullptr;
    // The first to ask places the anchor for good, so a view must get the one that its entity would.
    auto* sized = root->GetComponent<ISizeDefine>();
    return GetBubbleNode(root, sized ? Above(*sized) : instance->defaultBubbleNodePosition);
}

BubbleNode* Bubbles::GetBubbleNode(const IObjectGetter& getter) {
    auto* sized = dynamic_cast<const ISizeDefine*>(&getter);
    // Without a size of its own the getter is treated like its plain object, which may still have
    // a component that knows the size.
    if (!sized || !Instance()) return GetBubbleNode(getter.GetGameObject());
    return GetBubbleNode(getter.GetGameObject(), Above(*sized));
}

Bubble* Bubbles::FindPrefab(const BubbleType& type) { return Instance() ? instance->bubblesByEnum.Get(type) : nullptr; }

Bubble* Bubbles::FindPrefab(const TypeInfo& type) {
    if (!Instance()) return nullptr;
    if (!instance->prefabsByClass) instance->CachePrefabs();
    // Looks for the exact class: a template of a derived class isn't found under its base.
    auto found = instance->prefabsByClass->find(&type);
    return found == instance->prefabsByClass->end() ? nullptr : found->second.Get();
}

void Bubbles::CachePrefabs() {
    prefabsByClass.emplace();
    // Of two templates with the same class the first stays, since emplace doesn't replace an
    // entry.
    for (Bubble* prefab : prefabs) {
        if (!prefab) Log::Warning("There is a null prefab in Bubbles", this);
        else if (!prefabsByClass->emplace(&prefab->DynamicType(), prefab).second)
            Log::Error(Format("There is a duplicate prefab of type {0}. All cached prefabs must have unique types.",
                              prefab->DynamicType().name),
                       this);
    }
}

Sprite* Bubbles::GetSprite(const Icons& icon) { return IconManager::Get(icon); }

BubbleGroup* Bubbles::ShowCustom(Anchor anchor, const BubbleKey& key, const std::vector<Bubble*>& bubbles) {
    if (!anchor.node) return nullptr;
    BubbleGroup* group = anchor.node->GroupAdd(key);
    for (Bubble* bubble : bubbles) group->AddExisting(bubble);
    return group;
}

BubbleGroup* Bubbles::ShowCustom(Anchor anchor, const std::vector<Bubble*>& bubbles) {
    // The null becomes the key of kind None, so groups shown without a key replace one another at
    // the same anchor.
    return ShowCustom(anchor, nullptr, bubbles);
}

BubbleGroup* Bubbles::Get(Anchor anchor, const BubbleKey& key) {
    return anchor.node ? anchor.node->GroupFind(key) : nullptr;
}

std::vector<Bubble*> Bubbles::AllBubbles(Anchor anchor, bool onlyVisible) {
    std::vector<Bubble*> all;
    if (!anchor.node) return all;
    for (BubbleGroup* group : anchor.node->Groups())
        if (!onlyVisible || group == anchor.node->GroupGetActive())
            all.insert(all.end(), group->GetBubbles().rbegin(), group->GetBubbles().rend());
    return all;
}

void Bubbles::Hide(Anchor anchor) {
    if (anchor.node) anchor.node->GroupRemove();
}

// The time is the delay before the removal; the animation delay keeps its default.
void Bubbles::Hide(Anchor anchor, const BubbleKey& key, float time) { Hide(Get(anchor, key), time); }

void Bubbles::Hide(BubbleGroup* group, float time) {
    if (group) group->RemoveGroup(time);
}

void Bubbles::HideAll(Anchor anchor) {
    if (anchor.node) anchor.node->GroupRemoveAll();
}

void Bubbles::StopNodeRoutines(Anchor anchor) {
    if (anchor.node) anchor.node->StopAllRoutines();
}
