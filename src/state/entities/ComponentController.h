#pragma once

#include "engine/object/Type.h"

// A kind of entity component; there is one object of each class. Its two companions are found by their names:
//
//     class ComponentShop : public ComponentController {
//         OBJECT(ComponentShop, ComponentController)
//     public:
//         ComponentShop() : ComponentController("SHOP", "Shop") {}
//     };
//     class ComponentShopSettings : public ComponentSettings { … };  // may be left out
//     class ComponentShopData : public ComponentData<ComponentShop, ComponentShopSettings> { … };
//
// Members of its own are authored in data/components/CLASS.json.
class ComponentController : public Object {
    OBJECT(ComponentController, Object)
public:
    // Its key in an entity kind's "components", and in an entity's save.
    std::string_view NameShort() const { return nameShort; }
    std::string_view NameFull() const { return nameFull; }

    const TypeInfo& DataType() const;
    const TypeInfo& SettingsType() const;

protected:
    ComponentController(std::string_view nameShort, std::string_view nameFull)
        : nameShort(nameShort), nameFull(nameFull) {}

private:
    std::string_view nameShort, nameFull;
};
