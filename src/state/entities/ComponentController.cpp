/*
 * Finds the companion classes of a component kind by adding a suffix to its runtime class name;
 * the data class is required, the settings class is optional.
 */
#include "state/entities/ComponentController.h"

#include "engine/object/Fields.h"
#include "state/entities/ComponentData.h"

FIELDS(ComponentController)

const TypeInfo& ComponentController::DataType() const {
    const TypeInfo* type = Types::Find(Format("{0}Data", DynamicType().name));
    // ComponentList creates an object of this type, so one that can't be created is refused too.
    if (!type || !type->create || !type->IsA(ComponentDataBase::StaticType()))
        throw std::logic_error(Format("{0} lacks its component data class {0}Data", DynamicType().name));
    return *type;
}

const TypeInfo& ComponentController::SettingsType() const {
    const TypeInfo* type = Types::Find(Format("{0}Settings", DynamicType().name));
    return type ? *type : ComponentSettings::StaticType();
}
