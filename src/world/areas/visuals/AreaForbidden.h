#pragma once

#include "presentation/mesh/TiledAreaBase.h"

class IMapObject;
class Node;

// While something that needs the player's own land is being placed or moved, darkens all the rest: the town's lawns
// look as free as his.
class AreaForbidden : public TiledAreaBase {
    OBJECT(AreaForbidden, TiledAreaBase)
public:
    using NodeTest = std::function<bool(Node&)>;

    // For what has a rule of its own. Whoever asks for it ends it, unless a drag does.
    static void DarkenAllBut(NodeTest isAllowed);
    static void Brighten();

private:
    // Nobody builds in the woods around the map either: so many cells of them are seen at the most.
    static constexpr int Surroundings = 60;

    void OnWake() override;
    void OnGridInitialized(Vector3 center, int width, int depth);
    void OnDragStart(IMapObject& object);
    void OnAreaUnlocked();
    void Cover();
    void FadeTo(float alpha);
    Routine ApproachAlpha();

    static inline Ref<AreaForbidden> instance;

    NodeTest isAllowed;
    std::vector<int> covered;  // cells of the present mesh
    float shownAlpha = 0, targetAlpha = 0;
    RoutineHandle fading;
};
