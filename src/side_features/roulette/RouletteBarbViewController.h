#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"
#include "side_features/roulette/IBarbViewController.h"

namespace Engine {
class Frame;
class HingedBody;
}
class UIRouletteSector;

// A wheel that a motor whirls for a second. It then runs down by itself, and the sector that comes to rest under the
// pointer is the prize: nothing is chosen beforehand.
class RouletteBarbViewController : public Component, public IBarbViewController {
    OBJECT(RouletteBarbViewController, Component)
public:
    enum class RouletteState { roll, rolling, getprize };

    RouletteState State() const;

    // A spin that is running goes on, unless the wheel is still fast: then it is whirled again.
    void Run() override;
    void SetRewards(const ItemList& newRewards) override;
    Item GetReward() override;
    void SetPosition(float number) override;
    int GetPrizesCount() const override { return int(sectors.size()); }
    void SetCurrentSector(int sector) override;
    int CurrentSector() const { return _currentSector; }

    // The rotation, 0 to 360, at which that sector's first edge lies to the right. Below 0 they count from the end.
    float GetSectorAngle(int sector) const;
    // That many degrees past the first sector's first edge.
    static int SectorAt(float degrees, float sectorSize);

    void OnDisable() override;

private:
    Routine Roll();
    void Tick() const;
    int SectorUnderPointer() const;
    // In the plane of the screen, from the wheel's middle.
    float DirectionTo(Vector3 point) const;
    float SectorSize() const { return 360.f / float(sectors.size()); }

    std::vector<Ref<UIRouletteSector>> sectors;  // clockwise
    Ref<HingedBody> rouletteBody;
    Ref<Frame> rouletteDetector;  // the pointer
    SoundId soundTick;

    bool rolling = false;
    RoutineHandle rollRoutine;
    ItemList rewards;
    Item currentReward;
    int _currentSector = -1;
};
