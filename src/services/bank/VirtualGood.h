#pragma once

#include "engine/object/Event.h"
#include "engine/object/Type.h"

// A bundle that the bank sells for real money.
class VirtualGood : public Object {
    OBJECT(VirtualGood, Object)
public:
    // Its goods have been granted.
    static inline Event<VirtualGood&> OnGlobalPurchased;

    std::string Tag;  // its name in the catalogue

    // Its product id in the store.
    std::string ShopTag() const;
};
