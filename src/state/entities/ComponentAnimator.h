/*
 * Lets entity data and saves name the component kind by the key "ANIM".
 */
#pragma once

#include "state/entities/ComponentController.h"

class ComponentAnimator : public ComponentController {
    OBJECT(ComponentAnimator, ComponentController)
public:
    ComponentAnimator() : ComponentController("ANIM", "Animator") {}
};
