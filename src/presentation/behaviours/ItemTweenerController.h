#pragma once

#include "core/time/DateTime.h"
#include "engine/object/Listening.h"
#include "engine/scene/Component.h"

class ItemData;
class Player;
class PlayerItems;
class UITweener;

// Draws the eye while the local player owns an item: its tweens go forward and back, on a grid of Period seconds
// that begins when it is enabled.
class ItemTweenerController : public Component {
    OBJECT(ItemTweenerController, Component)
public:
    void OnEnable() override;
    void OnDisable() override;

protected:
    // Also called, with its own item and 0, when it is enabled and after each load.
    virtual void OnItemUpdate(int id, double count);
    virtual void Init();
    virtual Routine Run();

    // There is only ever one Run: one that is under way goes on, and keeps to its grid.
    void StartPulses();
    void StopPulses() { pulses.Stop(); }
    // All tweens jump to their start.
    void ResetTweens();
    int ItemId() const;

    Ref<ItemData> itemID;
    std::vector<Ref<UITweener>> _tweeners;
    float timeAnimation = 0.1f;
    float timeOffset = 0;      // before the first pulse
    float timeOffsetBack = 2;  // how long a pulse holds
    bool loop = true;
    float Period = 6;

    DateTime startTime;
    bool isRun = false;  // no pulse begins without it

private:
    void Watch();
    void OnProfileLoaded(Player& player, bool first);
    bool OwnsItem() const;
    void PlayTweens(bool forward, float seconds);
    double SecondsToNextPulse() const;

    Ref<PlayerItems> watched;
    Listening heard{this};
    RoutineHandle pulses;
    bool isHolding = false;
};
