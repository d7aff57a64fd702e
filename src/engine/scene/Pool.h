#pragma once

#include "engine/scene/Spawned.h"

namespace Engine {

class Pool;

// For components in a pooled tree: told after it was shown, and before it is hidden.
class ISpawnable {
public:
    virtual void OnSpawned(Pool& /*pool*/) {}
    virtual void OnDespawned() {}

protected:
    ~ISpawnable() = default;
};

// Keeps hidden copies of templates for use again. It is known by the name of its object.
class Pool : public Component {
    OBJECT(Pool, Component)
public:
    static Pool* Find(std::string_view name);
    // Made in the active scene when it is missing.
    static Pool& Get(std::string_view name);
    // The pool that the object is out of at present.
    static Pool* Of(const SceneObject& object);

    // Makes a template known by its name, and copies of it ahead of need.
    void Add(const SceneObject& original, int preload = 0);
    // One that was added, else "POOL/NAME" or "NAME" of the authored ones.
    const SceneObject* FindTemplate(std::string_view name) const;

    // Active, in its template's scale; without a parent it stands under the pool. An unknown name is logged.
    Spawned<> Spawn(std::string_view name, Vector3 position = {}, Quaternion rotation = {},
                    SceneObject* parent = nullptr);
    Spawned<> Spawn(const SceneObject& original, Vector3 position = {}, Quaternion rotation = {},
                    SceneObject* parent = nullptr);

    // Hides it and puts it under the pool. Harmless for null and for what is not out of this pool.
    void Despawn(SceneObject* object);
    // The wait runs on the pool, and concerns only this one spawn.
    void Despawn(SceneObject* object, float seconds);

    void OnWake() override;

    struct Stock {
        RECORD(Stock)
        Ref<SceneObject> original;
        int preload = 0;
        std::vector<Ref<SceneObject>> idle;
    };

private:
    Stock& StockOf(const SceneObject& original);
    SceneObject& MakeCopy(const SceneObject& original);
    SceneObject& TakeIdle(const SceneObject& original);
    Routine DespawnLater(Spawned<> object, float seconds);

    std::vector<Stock> stocks;
};

}
