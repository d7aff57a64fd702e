#include "services/bank/VirtualGood.h"

#include "core/platform/CurrentBundle.h"
#include "engine/object/Fields.h"

FIELDS(VirtualGood, Tag)

std::string VirtualGood::ShopTag() const { return Format("{0}.{1}", Tag, CurrentBundle::Identifier()); }
