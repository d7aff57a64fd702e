#pragma once

#include "presentation/mesh/TiledAreaBase.h"

class IMapObject;

// While something that needs the player's own land is being placed or moved, darkens all the rest: the town's lawns look
// as free as his.
class AreaForbidden : public TiledAreaBase {
    OBJECT(AreaForbidden, TiledAreaBase)
private:
    // Nobody builds in the woods around the map either: so many cells of them are seen at the most.
    static constexpr int Surroundings = 60;

    void OnWake() override;
    void OnGridInitialized(Vector3 center, int width, int depth);
    void OnDragStart(IMapObject& object);
    void Leave();
    void FadeTo(float alpha);
    Routine ApproachAlpha();

    std::vector<int> covered;  // cells of the present mesh
    float shownAlpha = 0, targetAlpha = 0;
    RoutineHandle fading;
};
