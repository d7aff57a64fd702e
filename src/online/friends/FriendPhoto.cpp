/*
 * Ties each request for a photo to a fresh object; letting go of that object cuts off the photo
 * that was asked for before it.
 */
#include "online/friends/FriendPhoto.h"

#include "engine/ui/RawImage.h"
#include "online/social/SocialManager.h"

void FriendPhoto::Show(SocialData& person, RawImage& image, SceneObject& noImage) {
    Hide(image, noImage);
    asked = Make<Object>();
    // The callback holds both by reference, so they must outlive the request.
    auto show = [&image, &noImage](Texture& photo) {
        image.SetTexture(&photo);
        noImage.SetActive(false);
        image.GetObject().SetActive(true);
    };
    SocialManager::LoadIcon(person, {asked.Get(), show});
}

void FriendPhoto::Hide(RawImage& image, SceneObject& noImage) {
    asked = nullptr;
    image.GetObject().SetActive(false);
    noImage.SetActive(true);
}
