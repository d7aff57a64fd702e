/*
 * Keeps the groups of one anchor and decides which of them is active. Adding a group and losing
 * one both end in UpdateVisibility, which chooses again and switches the objects concerned. A new
 * group starts inactive, so this choice alone turns it on. The list of woken nodes, shared by all,
 * lets one call hide or show them together.
 */
#include "camera/bubbles/BubbleNode.h"

#include "camera/bubbles/BubbleClearance.h"
#include "engine/object/Fields.h"

FIELDS(BubbleNode)

const std::vector<Ref<BubbleGroup>>& BubbleNode::Groups() const {
    // Destroyed groups drop out on reading, so an index holds only until the next change.
    std::erase(groups, nullptr);
    return groups;
}

BubbleGroup* BubbleNode::GroupAt(int index) const {
    return index >= 0 && index < Count() ? groups[size_t(index)].Get() : nullptr;
}

BubbleGroup* BubbleNode::GroupFind(const BubbleKey& key) const {
    for (BubbleGroup* group : Groups())
        if (group->Key() == key) return group;
    return nullptr;
}

BubbleGroup* BubbleNode::GroupAdd(const BubbleKey& key, int priority, bool recreateIfExists) {
    if (BubbleGroup* existing = GroupFind(key)) {
        if (!recreateIfExists) return existing;
        // Or a lesser group would show itself in between.
        existing->OnRemove.Remove<&BubbleNode::OnGroupRemoved>(this);
        existing->RemoveGroupForced();
    }
    SceneObject& object = SceneObject::Create(key.Name(), &GetObject());
    // Inactive until UpdateVisibility chooses it, so it can't show before its owner, key and
    // priority are set.
    object.SetActive(false);
    BubbleGroup& group = object.AddComponent<BubbleGroup>();
    group.owner = this;
    group.key = key;
    group.priority = priority;
    group.OnRemove.Add<&BubbleNode::OnGroupRemoved>(this);
    object.AddComponent<BubbleClearance>();
    groups.push_back(&group);
    UpdateVisibility();
    return &group;
}

RoutineHandle BubbleNode::GroupRemove() { return GroupRemove(groupActive.Get()); }

RoutineHandle BubbleNode::GroupRemove(const BubbleKey& key, float delay, float animationDelay) {
    return GroupRemove(GroupFind(key), delay, animationDelay);
}

RoutineHandle BubbleNode::GroupRemove(BubbleGroup* group, float delay, float animationDelay) {
    return group ? group->RemoveGroup(delay, animationDelay) : RoutineHandle();
}

RoutineHandle BubbleNode::GroupRemoveAll(float delay, float animationDelay) {
    RoutineHandle earliest;
    // Walks a copy, since a removal may change the list. It runs from newest to oldest, so the
    // handle left at the end is that of the oldest group that gave one.
    for (BubbleGroup* group : std::vector(Groups().rbegin(), Groups().rend()))
        if (RoutineHandle removal = GroupRemove(group, delay, animationDelay)) earliest = removal;
    return earliest;
}

void BubbleNode::UpdateVisibility() {
    // A tie goes to the later group: of the priorities 0, 5 and 5 the third is chosen.
    Ref<BubbleGroup> chosen;
    for (BubbleGroup* group : Groups())
        if (!chosen || group->Priority() >= chosen->Priority()) chosen = group;
    // The new choice is stored before any object is switched, so code that runs on the switch
    // already sees it.
    Ref<BubbleGroup> shown = std::exchange(groupActive, chosen);
    if (shown == chosen) return;
    if (shown) shown->GetObject().SetActive(false);
    // Whoever heard of that may have changed the choice.
    if (groupActive) groupActive->GetObject().SetActive(true);
}

void BubbleNode::OnGroupRemoved(BubbleGroup& group) {
    std::erase(groups, &group);
    UpdateVisibility();
}

void BubbleNode::SetHidden(bool isHidden) {
    // Raised while the object is still active, and also when the node was hidden before.
    if (isHidden) OnHidden.CallAndClear();
    GetObject().SetActive(!isHidden);
}

void BubbleNode::SetGlobalHidden(bool isHidden) {
    isGlobalHidden = isHidden;
    for (BubbleNode* node : std::vector(existingNode.rbegin(), existingNode.rend()))
        if (node) node->SetHidden(isHidden);
}

void BubbleNode::OnWake() {
    std::erase(existingNode, nullptr);
    existingNode.push_back(this);
    UpdateHidden();
}
