/*
 * Gives people's records their photos. LoadIcon puts a request into the local player's section,
 * where one routine serves the queue in order: from the photo file if there may be one, otherwise
 * by a download into the record. Serve ends by giving the record a finished texture and calling
 * the request's callback with it. The file functions pass through one shared gate, and the mask at
 * the end works on pixels alone.
 */
#include "online/social/SocialManager.h"

#include "engine/draw/Texture.h"
#include "engine/object/TaskGate.h"
#include "engine/system/BackgroundDisk.h"

namespace {

// The comparison is strict: 199 bytes are too short, 200 go to the decoder.
constexpr size_t fewestPhotoBytes = 200;

// No photo file is read while one is written.
TaskGate& PhotoFiles() {
    static TaskGate gate;
    return gate;
}

}

// The files

Task<std::optional<Bitmap>> SocialManager::GetTextureAsync(Disk::Path file) {
    // The permit lasts until the coroutine ends, so the removal below happens under it too.
    TaskGate::Permit permit = co_await PhotoFiles().Enter();
    std::optional<std::string> bytes = co_await BackgroundDisk::Read(file);
    if (!bytes) co_return std::nullopt;
    const bool isTooShort = bytes->size() < fewestPhotoBytes;
    std::optional<Bitmap> picture = isTooShort ? Bitmap({2, 2}, {255, 255, 255, 255}) : Bitmap::Decode(*bytes);
    // A file that is too short or can't be decoded goes, so that later requests don't meet the
    // same bytes again. With the error code, a failed removal doesn't throw.
    if (std::error_code ignored; isTooShort || !picture) remove(file, ignored);
    co_return std::move(picture);
}

Task<bool> SocialManager::SaveTextureToFile(Bitmap picture, Disk::Path file) {
    TaskGate::Permit permit = co_await PhotoFiles().Enter();
    co_return co_await BackgroundDisk::Write(file, picture.ToPng());
}

// The queue

SocialData* SocialManager::LoadIconData::Person() {
    // The reference is empty once the record is gone. The id then finds its successor on the main
    // network, which is kept for the next call; null means that nobody has that id now.
    if (!Data) Data = FindFriend(id);
    return Data;
}

void SocialManager::LoadIcon(SocialData& person, PhotoEventHandler onLoaded) {
    SocialManager* section = Current();
    if (!section) return;
    section->photoLoadingQueue.push_back({&person, person.id(), std::move(onLoaded)});
    // A routine that is already running reaches the new entry by itself, so a second one is never
    // started beside it.
    if (!section->photoLoadingRoutine) section->StartRoutine(section->photoLoadingRoutine, section->LoadIconRoutine());
}

Routine SocialManager::LoadIconRoutine() {
    while (!photoLoadingQueue.empty()) {
        // The request leaves the queue before the wait, because LoadIcon and Serve may add to the
        // queue meanwhile.
        Routine serving = Serve(std::move(photoLoadingQueue.front()));
        photoLoadingQueue.pop_front();
        try {
            co_await serving;
        } catch (...) {
            LogFailure(this);  // the others still get theirs
        }
        co_await NextFrame();
    }
}

// A load may replace the record at any wait. No frame does more than one of decoding, masking and uploading.
Routine SocialManager::Serve(LoadIconData request) {
    // This stays with the record that the request began with and becomes empty when that goes,
    // while Person() moves on to the successor. The difference is needed after the download.
    Ref<SocialData> first = request.Person();
    if (!first) co_return;
    if (Texture* photo = first->Photo()) co_return request.OnLoadEvent(*photo);

    std::optional<Bitmap> picture;
    if (!request.cacheFailed && Disk::MayExist(first->PhotoPath())) {
        picture = co_await GetTextureAsync(first->PhotoPath());
        request.cacheFailed = !picture;
        // The request goes to the end of the queue with its mark set, so its next turn takes the
        // download and can't fail on the file again.
        if (!picture) co_return photoLoadingQueue.push_back(std::move(request));
        co_await NextFrame();
    } else {
        co_await first->loadIcon();
        if (!request.Person()) co_return;
        Ref<Texture> downloaded = request.Person()->Photo();
        // The download went to a record that has since been replaced, so the request queues again
        // for the new one. If the record is still the same, there is no photo to be had and the
        // request ends without its callback.
        if (!downloaded && !first) photoLoadingQueue.push_back(request);
        if (!downloaded) co_return;
        co_await NextFrame();
        if (!downloaded) co_return;
        picture = downloaded->Pixels();
    }

    co_await NextFrame();
    if (applyMask) {
        ApplyMask(*picture, maskRadius);
        co_await NextFrame();
    }
    Owned<Texture> finished = Make<Texture>(std::move(*picture));
    co_await NextFrame();
    co_await NextFrame();
    // If the person has gone by now, the texture is dropped and nobody is called.
    if (SocialData* person = request.Person()) {
        person->SetPhoto(std::move(finished));
        request.OnLoadEvent(*person->Photo());
    }
}

// The corners

void SocialManager::ApplyMask(Bitmap& picture, float radius) {
    // This also keeps RoundRect from dividing by zero.
    if (radius <= 0) return;
    const Vector2 half = Vector2(picture.size) / 2.f;
    for (int y = 0; y < picture.size.y; ++y)
        for (int x = 0; x < picture.size.x; ++x) {
            // Measured from the pixel's centre, with an edge drawn in by one pixel. In a picture
            // 100 wide with radius 24, halfway up, x = 0 lies 49.5 from the middle: (49.5 - 49 +
            // 24) / 24 is just over 1, so its alpha becomes 0. At x = 1 the result is 23.5 / 24,
            // which leaves half the alpha, and from x = 2 inwards it stays whole.
            const float distance = RoundRect(Vector2(x, y) - half + 0.5f, half - 1.f, radius);
            if (distance <= 0) continue;
            uint8_t& alpha = picture.Row(y)[x].a;
            alpha = uint8_t(std::lrint(alpha * std::clamp((1 - distance) * radius, 0.f, 1.f)));
        }
}

float SocialManager::RoundRect(Vector2 point, Vector2 halfSize, float radius) {
    return glm::length(glm::max(glm::abs(point) - halfSize + radius, 0.f)) / radius;
}
