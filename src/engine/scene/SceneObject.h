#pragma once

#include "engine/object/Type.h"
#include "engine/scene/Layer.h"
#include "engine/system/Math.h"

namespace Engine {

// What stays as it is when an object gets another parent.
enum class Keep { World, Local };

// A named place in a scene's tree; its components say what it is. It owns them and its children.
// Include Component.h to use it.
class SceneObject final : public Object {
    OBJECT(SceneObject, Object)
public:
    // Without a parent, in the active scene.
    static SceneObject& Create(std::string_view name, SceneObject* parent = nullptr);

    const std::string& Name() const { return name; }
    void SetName(std::string_view value) { name = value; }
    const std::string& Tag() const { return tag; }
    void SetTag(std::string_view value) { tag = value; }
    Layer GetLayer() const { return layer; }
    void SetLayer(Layer value) { layer = value; }
    void SetLayerOfTree(Layer value);
    // "scene/root/child".
    std::string LogName() const override;

    // Its own flag; in the scene it is active only when its parents are. All hooks have run when SetActive returns.
    bool IsActive() const { return active; }
    bool IsActiveInScene() const { return activeInScene; }
    void SetActive(bool value);

    SceneObject* Parent() const { return parent && parent->parent ? parent : nullptr; }
    void SetParent(SceneObject* value, Keep keep = Keep::World);
    // Copy it before a loop that adds, moves or destroys children.
    const std::vector<SceneObject*>& Children() const { return children; }
    // By names, "panel/title", inactive ones too.
    SceneObject* FindChild(std::string_view path) const;
    // True of itself too.
    bool IsChildOf(const SceneObject& other) const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(INT_MAX); }

    // On an active object it wakes at once.
    template <class T, class... Args> T& AddComponent(Args&&... args) {
        return static_cast<T&>(Attach(*new T(std::forward<Args>(args)...)));
    }
    Component* AddComponent(const TypeInfo& type);
    template <class T> T& GetOrAddComponent() {
        T* found = GetComponent<T>();
        return found ? *found : AddComponent<T>();
    }
    // Takes over a component that was made, and perhaps filled, outside.
    Component& Attach(Component& component);

    // T is a class or an interface. "Below" and "above" begin with the object itself; below goes depth first.
    const std::vector<Component*>& Components() const { return components; }
    template <class T> T* GetComponent() const;
    template <class T> std::vector<T*> GetComponents() const;
    template <class T> T* GetComponentBelow(bool includeInactive = false) const;
    template <class T> std::vector<T*> GetComponentsBelow(bool includeInactive = false) const {
        std::vector<T*> found;
        GatherBelow(found, includeInactive);
        return found;
    }
    template <class T> void GatherBelow(std::vector<T*>& found, bool includeInactive = false) const;
    template <class T> T* GetComponentAbove() const;
    // The object itself or its first component, whichever is of that class.
    Object* As(std::string_view className);
    // In a copy: the component that stands where this one does in the original.
    Component& Counterpart(const Component& original) const;

    Vector3 LocalPosition() const { return position; }
    Quaternion LocalRotation() const { return rotation; }
    Vector3 LocalEuler() const { return ToEuler(rotation); }
    Vector3 LocalScale() const { return scale; }
    void SetLocalPosition(Vector3 value);
    void SetLocalRotation(Quaternion value);
    void SetLocalEuler(Vector3 angles) { SetLocalRotation(FromEuler(angles)); }
    void SetLocalScale(Vector3 value);

    Vector3 Position() const { return LocalToWorld()[3]; }
    Quaternion Rotation() const;
    Vector3 Euler() const { return ToEuler(Rotation()); }
    // With the sign of each axis.
    Vector3 WorldScale() const;
    void SetPosition(Vector3 value);
    void SetRotation(Quaternion value);
    void SetEuler(Vector3 angles) { SetRotation(FromEuler(angles)); }
    // About its own axes.
    void Rotate(Vector3 angles) { SetLocalRotation(glm::normalize(rotation * FromEuler(angles))); }

    Vector3 Right() const { return Rotation() * AxisRight; }
    Vector3 Up() const { return Rotation() * AxisUp; }
    Vector3 Forward() const { return Rotation() * AxisForward; }
    const Matrix& LocalToWorld() const;
    // An axis that is scaled to nothing maps to 0.
    Matrix WorldToLocal() const;
    Vector3 ToWorld(Vector3 point) const { return LocalToWorld() * Vector4(point, 1); }
    Vector3 ToLocal(Vector3 point) const { return WorldToLocal() * Vector4(point, 1); }
    // Differs whenever LocalToWorld may: what is computed from that can be kept until then.
    uint32_t PlacementVersion() const { return LocalToWorld(), placementVersion; }

private:
    friend class Component;
    friend class Scenes;
    friend class TemplateReader;
    friend class TreeCopy;

    // Only a scene's hidden top has no parent.
    SceneObject(std::string_view name, SceneObject* parent);
    SceneObject& Top();
    void OnRelease() override;
    void RefreshActive();
    bool SpreadActive();
    void MarkMoved();
    void Tell(void (Component::*hook)(), bool wholeTree);

    std::string name, tag;
    Layer layer = Layer::Default;
    bool active = true, activeInScene = false, leaving = false;
    Vector3 position, scale{1};
    Quaternion rotation;

    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;

    mutable Matrix localToWorld;
    mutable uint32_t placementVersion = 0;
    mutable bool moved = true;
};

// A copy of a tree's authored state, with the references inside it turned to the copy. It keeps the original's
// name, local placement and active flag, and has woken when it is handed over.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation = {},
                         SceneObject* parent = nullptr);
// To be prepared before it wakes.
SceneObject& InstantiateInactive(const SceneObject& original, SceneObject* parent = nullptr);

}
