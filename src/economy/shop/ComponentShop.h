/*
 * Declares a controller that only hands its base the names "SHOP" and "Shop".
 */
#pragma once

#include "state/entities/ComponentController.h"

class ComponentShop : public ComponentController {
    OBJECT(ComponentShop, ComponentController)
public:
    ComponentShop() : ComponentController("SHOP", "Shop") {}
};
