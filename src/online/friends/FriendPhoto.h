#pragma once

#include "engine/object/Owned.h"
#include "engine/object/Ref.h"

namespace Engine {
class RawImage;
class SceneObject;
}
class SocialData;

// A place for somebody's photo, where something else stands until it has come. The photo may come late: only that of
// the last one who was asked for is shown.
class FriendPhoto {
public:
    void Show(SocialData& person, RawImage& image, SceneObject& noImage);
    void Hide(RawImage& image, SceneObject& noImage);

private:
    Owned<Object> asked;
};
