/*
 * Reports a failed Expect by throwing an error that names the part and the record's class.
 */
#include "ui_widgets/dialogs/parts/UIDialogPart.h"

#include "engine/object/Fields.h"
#include "engine/system/Strings.h"

FIELDS(UIDialogPart)

void UIDialogPart::Refuse(const Object& record) const {
    throw std::logic_error(Format("{0} can't show a {1}", LogName(), record.DynamicType().name));
}
