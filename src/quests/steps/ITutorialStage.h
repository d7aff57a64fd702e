#pragma once

class ITutorialStage {
public:
    virtual ~ITutorialStage() = default;
    virtual bool IsComplete() const = 0;
    // How much it asks of the player; rewards may grow with it.
    virtual int GetCost() const = 0;
};
