/*
 * Places a flying vehicle's view at Pos() without turning it and switches between the Stay and
 * Move modes by its speed.
 */
#include "game_economy/desk/SleighViewController.h"

#include "engine/object/Fields.h"

FIELDS(SleighViewController, shadows)

void SleighViewController::OnWake() {
    Base::OnWake();
    groundShadows.Remember(shadows);
    sleighObject = &GetObject();
}

// It has no wheels to raise dust, so nothing here ever counts as dusty.
void SleighViewController::UpdatePosition(bool force) {
    if (isSimulate) return;
    // Finally runs when the method is left, by whichever return, so the shadows follow the height
    // that is set below.
    Finally follow([&] { groundShadows.Follow(GetObject().Position().y, true); });
    if (force) return Base::UpdatePosition(true);

    GetObject().SetPosition(Pos());
    GetObject().SetLocalRotation({});
    if (!isMove) return SetMode(Modes::Stay);
    const bool isMoving = glm::length(Speed()) > particleShow;
    if (isMoving && !isParticle) SetMode(Modes::Move);
    else if (!isMoving && isParticle) SetMode(Modes::Stay);
    TellWhetherFast();
}
