#pragma once

class IMapObject;

// Fields beside each other lie in rows, as the first ones do.
namespace FieldRows {

// Where a field that is dragged to that place goes: to the place in line with its neighbour, if it is free. For all
// other things it is the same place.
Vector3 Join(IMapObject& dragged, Vector3 place);

}
