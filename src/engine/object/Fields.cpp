/*
 * Holds the one compiled copy of AddField for the usual kinds.
 */
#include "engine/object/Fields.h"

namespace Engine {

USUAL_FIELDS(template)

void AppendField(std::vector<FieldInfo>& fields, const FieldInfo& field) { fields.push_back(field); }

}
