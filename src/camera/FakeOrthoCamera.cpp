/*
 * Gives the engine an empty field list for this component.
 */
#include "camera/FakeOrthoCamera.h"

#include "engine/object/Fields.h"

FIELDS(FakeOrthoCamera)
