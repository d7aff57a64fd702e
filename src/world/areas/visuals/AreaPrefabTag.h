#pragma once

#include "world/areas/visuals/AreaPrefab.h"

namespace Engine {
class Text;
}

// An area's sign. It may tell what the price is worth in coins.
class AreaPrefabTag : public AreaPrefab {
    OBJECT(AreaPrefabTag, AreaPrefab)
public:
    // Where it stands, and how far chance moves it each way: in shares of the area, across and deep.
    Vector2 Position{0.5f}, Random{0};
    Ref<Text> price;

    using AreaPrefab::Init;
    void Set(Area* area);
    void Apply();

private:
    void Init() override;
    void OnStart() override { Apply(); }
    void OnEnable() override;
    void OnDisable() override;
};
