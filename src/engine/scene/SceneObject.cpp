/*
 * Holds the tree of scene objects: who is whose child, what is active, where everything stands,
 * and how a tree is copied. A change first brings the tree's own data up to date and then calls
 * hooks, since these may change the tree again. Activity spreads downward at once through
 * SpreadActive, after which an Audience of components is refreshed. Placement is lazy: a change
 * only marks the subtree as moved, and LocalToWorld computes the matrix when it is asked for.
 * Copies are built apart from the scene, joined to it while switched off, and shown last.
 */
#include "engine/scene/SceneObject.h"

#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Frame.h"

namespace Engine {

FIELDS(SceneObject, name, tag, layer, active, position, rotation, scale)

namespace {

// The components that a change has to reach, noted before the first hook can alter the tree. Nested changes stack
// their lists in one buffer, so that showing and hiding allocate nothing.
class Audience {
public:
    Audience() = default;
    Audience(const Audience&) = delete;
    // Cuts the buffer back to where this list began. This works because audiences live on the call
    // stack, so a nested one has ended before the one around it.
    ~Audience() { stack.resize(first); }

    void Add(const SceneObject& object) {
        stack.insert(stack.end(), object.Components().begin(), object.Components().end());
    }
    void AddTree(const SceneObject& object) {
        Add(object);
        // A child switched off by its own flag is inactive before and after the change, so its
        // whole branch can be left out.
        for (SceneObject* child : object.Children())
            if (child->IsActive()) AddTree(*child);
    }
    template <class Function> void ForEach(Function function) {
        // By index, because a nested audience may make the buffer grow and move. The end is noted
        // first, so entries of nested lists aren't visited.
        for (size_t i = first, end = stack.size(); i < end; ++i)
            if (!stack[i]->IsDestroyed()) function(*stack[i]);
    }

private:
    static inline std::vector<Component*> stack;
    size_t first = stack.size();
};

Vector3 Reciprocal(Vector3 scale) {
    // An axis of zero stays zero instead of becoming infinite: (2, 0, 4) gives (0.5, 0, 0.25).
    for (int axis = 0; axis < 3; ++axis) scale[axis] = scale[axis] == 0 ? 0 : 1 / scale[axis];
    return scale;
}

}

SceneObject::SceneObject(std::string_view name, SceneObject* parent) : name(name), parent(parent) {
    if (parent) parent->children.push_back(this);
}

SceneObject& SceneObject::Create(std::string_view name, SceneObject* parent) {
    auto* object = new SceneObject(name, parent ? parent : &Scenes::ActiveTop());
    // A new object has no components yet, so setting the flag is enough and there is nobody to
    // refresh.
    object->SpreadActive();
    object->parent->Tell(&Component::OnChildrenChanged, false);
    return *object;
}

void SceneObject::OnRelease() {
    // All of the tree is switched off before any of it is destroyed.
    leaving = true;
    RefreshActive();
    // One by one, since hooks may add and remove; one that is already on its way out is only let go.
    while (!components.empty() || !children.empty()) {
        if (!components.empty()) {
            Component* component = components.front();
            DestroyNow(component);
            std::erase(components, component);
        } else {
            SceneObject* child = children.back();
            DestroyNow(child);
            // A child that is destroyed normally takes itself off this list, so it is removed here
            // only if it is still the last.
            if (!children.empty() && children.back() == child) children.pop_back();
        }
    }
    if (!parent) return;
    // Searched from the back, where the loop above takes its children from. The base of a reverse
    // iterator lies one past its element, hence the step: for the last of three,
    // next(place).base() points at index 2.
    if (auto place = std::find(parent->children.rbegin(), parent->children.rend(), this);
        place != parent->children.rend())
        parent->children.erase(std::next(place).base());
    parent->Tell(&Component::OnChildrenChanged, false);
}

void SceneObject::SetLayerOfTree(Layer value) {
    layer = value;
    for (SceneObject* child : children) child->SetLayerOfTree(value);
}

std::string SceneObject::LogName() const { return parent ? Format("{0}/{1}", parent->LogName(), name) : name; }

void SceneObject::SetActive(bool value) {
    active = value;
    RefreshActive();
}

void SceneObject::RefreshActive() {
    // All flags in the tree are set before the first hook runs, so every hook sees the finished
    // state. When this object's state stays the same, nothing below it can have changed either.
    if (!SpreadActive()) return;
    Audience audience;
    audience.AddTree(*this);
    audience.ForEach([](Component& component) { component.Refresh(); });
}

bool SceneObject::SpreadActive() {
    // Active in the scene means switched on, not being destroyed, and under a parent that is
    // itself active in the scene.
    bool now = active && !leaving && (!parent || parent->activeInScene);
    if (std::exchange(activeInScene, now) == now) return false;
    for (SceneObject* child : children) child->SpreadActive();
    return true;
}

void SceneObject::Tell(void (Component::*hook)(), bool wholeTree) {
    if (!activeInScene) return;
    // The listeners are gathered before the first is called, parents ahead of their children.
    // Those that haven't woken are passed over when their turn comes.
    Audience audience;
    wholeTree ? audience.AddTree(*this) : audience.Add(*this);
    audience.ForEach([&](Component& component) {
        if (component.woken) component.Call(hook);
    });
}

SceneObject& SceneObject::Top() { return parent ? parent->Top() : *this; }

void SceneObject::SetParent(SceneObject* value, Keep keep) {
    // No parent means the top of the tree it is in now, not the active scene.
    SceneObject* next = value ? value : &Top();
    if (next == parent || leaving) return;
    // IsChildOf counts an object as its own child, so this also refuses to make it its own parent.
    if (next->IsChildOf(*this) || next->IsDestroyed())
        throw std::logic_error(Format("{0} can't become a child of {1}", LogName(), next->LogName()));

    // The parent is still the former one in this block, so the world values read here are the old
    // ones. They are then expressed relative to the new parent: a world scale of 6 under a parent
    // of scale 2 becomes 3.
    if (keep == Keep::World) {
        Vector3 worldPosition = Position(), worldScale = WorldScale();
        rotation = glm::inverse(next->Rotation()) * Rotation();
        position = next->ToLocal(worldPosition);
        scale = worldScale * Reciprocal(next->WorldScale());
    }
    SceneObject* former = std::exchange(parent, next);
    std::erase(former->children, this);
    next->children.push_back(this);
    MarkMoved();
    Frame::FollowNewParent(*this, keep);
    // From here on hooks may run, so both child lists and the parent pointer have to be right by
    // now.
    RefreshActive();
    Tell(&Component::OnParentChanged, true);
    former->Tell(&Component::OnChildrenChanged, false);
    next->Tell(&Component::OnChildrenChanged, false);
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    // The first child that bears the name decides: for "a/b", if the first "a" has no "b", a
    // second "a" isn't tried.
    size_t slash = path.find('/');
    for (SceneObject* child : children)
        if (child->name == path.substr(0, slash))
            return slash == path.npos ? child : child->FindChild(path.substr(slash + 1));
    return nullptr;
}

bool SceneObject::IsChildOf(const SceneObject& other) const {
    return this == &other || (parent && parent->IsChildOf(other));
}

int SceneObject::SiblingIndex() const {
    return int(std::ranges::find(parent->children, this) - parent->children.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto& siblings = parent->children;
    // Out of range means the nearest end: among four siblings, 9 becomes 3 and -1 becomes 0.
    index = Clamp(index, 0, int(siblings.size()) - 1);
    if (leaving || index == SiblingIndex()) return;
    std::erase(siblings, this);
    // The index is the place it ends up at, counted after it was taken out: moving A to 2 in A, B,
    // C, D gives B, C, A, D.
    siblings.insert(siblings.begin() + index, this);
    parent->Tell(&Component::OnChildrenChanged, false);
}

Component* SceneObject::AddComponent(const TypeInfo& type) {
    Component* component = type.Create<Component>().Release();
    return component ? &Attach(*component) : nullptr;
}

Component& SceneObject::Attach(Component& component) {
    // The hooks reach their object through this pointer, so it is set before Refresh can call
    // them.
    component.object = this;
    components.push_back(&component);
    // On a destroyed object the component is destroyed at once, yet the caller still gets a
    // reference to it.
    if (IsDestroyed()) DestroyNow(&component);
    else component.Refresh();
    return component;
}

Object* SceneObject::As(std::string_view className) {
    if (StaticType().IsA(className)) return this;
    for (Component* component : components)
        if (component->DynamicType().IsA(className)) return component;
    return nullptr;
}

// Counted among those of its class: waking may have added or removed others.
Component& SceneObject::Counterpart(const Component& original) const {
    auto alike = [&](const Component* other) { return typeid(*other) == typeid(original); };
    auto& originals = original.object->components;
    // The number of components of the same class ahead of the original. If it is the second of its
    // class, this is 1, and the loop passes over one match in the copy and returns the next. The
    // original must be attached to an object.
    auto before = std::count_if(originals.begin(), std::ranges::find(originals, &original), alike);
    for (Component* component : components)
        if (alike(component) && before-- == 0) return *component;
    throw std::logic_error(Format("The copy of {0} destroyed itself as it woke", original.LogName()));
}

void SceneObject::MarkMoved() {
    // A marked object ends the walk, as everything below it counts as marked already. LocalToWorld
    // keeps to this by clearing the marks of the parents it multiplies by along with its own.
    if (std::exchange(moved, true)) return;
    for (SceneObject* child : children) child->MarkMoved();
}

void SceneObject::SetLocalPosition(Vector3 value) {
    if (std::exchange(position, value) != value) MarkMoved();
}

void SceneObject::SetLocalRotation(Quaternion value) {
    if (std::exchange(rotation, value) != value) MarkMoved();
}

void SceneObject::SetLocalScale(Vector3 value) {
    if (std::exchange(scale, value) != value) MarkMoved();
}

Quaternion SceneObject::Rotation() const { return Parent() ? parent->Rotation() * rotation : rotation; }
// Scales multiply axis by axis, without regard to turns between parent and child: 2 above 3 gives
// 6.
Vector3 SceneObject::WorldScale() const { return Parent() ? parent->WorldScale() * scale : scale; }
void SceneObject::SetPosition(Vector3 value) { SetLocalPosition(Parent() ? parent->ToLocal(value) : value); }

void SceneObject::SetRotation(Quaternion value) {
    SetLocalRotation(Parent() ? glm::inverse(parent->Rotation()) * value : value);
}

const Matrix& SceneObject::LocalToWorld() const {
    if (std::exchange(moved, false)) {
        localToWorld = glm::mat4_cast(rotation);
        // Scaling the columns of the rotation has the effect of scaling first and turning
        // afterwards; the position is applied last.
        for (int axis = 0; axis < 3; ++axis) localToWorld[axis] *= scale[axis];
        localToWorld[3] = Vector4(position, 1);
        if (Parent()) localToWorld = parent->LocalToWorld() * localToWorld;
        // Goes up with every new computation, so that whoever keeps something derived from the
        // matrix can tell that it is stale.
        ++placementVersion;
    }
    return localToWorld;
}

Matrix SceneObject::WorldToLocal() const {
    // The steps of LocalToWorld undone in reverse: move back, turn back, then divide by the scale.
    // A zero scale gives a matrix that flattens that axis, not one with infinite values.
    Matrix own =
        glm::translate(glm::scale(Matrix(1), Reciprocal(scale)) * glm::mat4_cast(glm::inverse(rotation)), -position);
    return Parent() ? own * parent->WorldToLocal() : own;
}

// The copy joins its parent only when it is whole, so that it may be put inside its own original.
class TreeCopy {
public:
    static SceneObject& Inactive(const SceneObject& original, SceneObject* parent) {
        TreeCopy copying;
        SceneObject& copy = copying.Copy(original, nullptr);
        // Switched off before it joins the parent, whatever the original's flag was, so that it
        // can be placed before anything wakes.
        copy.active = false;
        copy.parent = parent ? parent : &Scenes::ActiveTop();
        copy.parent->children.push_back(&copy);
        copying.cloner.Finish();
        return copy;
    }

    // The hooks of a copy start here, when all of its tree is in place.
    static SceneObject& Finish(SceneObject& copy, bool active) {
        copy.SetActive(active);
        copy.parent->Tell(&Component::OnChildrenChanged, false);
        return copy;
    }

private:
    SceneObject& Copy(const SceneObject& original, SceneObject* parent) {
        // The name is left empty because CopyMembers brings it along with the other listed fields.
        auto* copy = new SceneObject("", parent);
        cloner.CopyMembers(SceneObject::StaticType(), static_cast<const Object*>(&original),
                           static_cast<Object*>(copy));
        cloner.Pair(original, *copy);
        copy->components.reserve(original.components.size());
        copy->children.reserve(original.children.size());
        for (Component* component : original.components)
            copy->Attach(static_cast<Component&>(*cloner.Clone(*component)));
        for (SceneObject* child : original.children) Copy(*child, copy);
        return *copy;
    }

    Cloner cloner;
};

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent) {
    return TreeCopy::Finish(TreeCopy::Inactive(original, parent), original.IsActive());
}

SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent) {
    SceneObject& copy = TreeCopy::Inactive(original, parent);
    // Set while the copy is still inactive, so that OnWake and OnEnable already find it in its
    // place. It has its parent by now, so these are world values.
    copy.SetPosition(position);
    copy.SetRotation(rotation);
    return TreeCopy::Finish(copy, original.IsActive());
}

SceneObject& InstantiateInactive(const SceneObject& original, SceneObject* parent) {
    return TreeCopy::Finish(TreeCopy::Inactive(original, parent), false);
}

}
