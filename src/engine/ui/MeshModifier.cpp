#include "engine/ui/MeshModifier.h"

#include "engine/object/Fields.h"
#include "engine/ui/Graphic.h"

namespace Engine {

FIELDS(MeshModifier)

void MeshModifier::MarkForRebuild() const {
    if (auto* graphic = GetComponent<Graphic>()) graphic->MarkForRebuild();
}

}
