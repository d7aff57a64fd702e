#pragma once

#include "presentation/behaviours/ItemTweenerController.h"

// Draws the eye while the player can pay for a next step in his rooms.
class InteriorTweenController : public ItemTweenerController {
    OBJECT(InteriorTweenController, ItemTweenerController)
protected:
    // Any item may be a price.
    void OnItemUpdate(int id, double count) override;
    void Init() override;

private:
    bool isCheckPosted = false;
};
