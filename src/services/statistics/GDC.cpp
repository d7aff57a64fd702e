/*
 * Looks through the enabled images and the sprite renderers at intervals and logs which textures
 * don't share an atlas. Check collects the users, lets PlaceTexture fill textures and atlases, and
 * calls Report if the first outnumber the second. Both lists are valid just during a check. The
 * component destroys its own object once IsFirstWaveLog is false.
 */
#include "services/statistics/GDC.h"

#include "app/Startup.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "services/statistics/Statistics.h"

FIELDS(GDC)

namespace {

constexpr float secondsBetweenChecks = 0.5f;

bool IsAtlas(const Texture& texture) {
    constexpr int largestLooseSides = 3000;
    // Width plus height: 2048 by 1024 gives 3072 and counts as an atlas, 1024 by 1024 gives 2048
    // and doesn't.
    return texture.Name().starts_with("atlas-") || texture.Size().x + texture.Size().y > largestLooseSides;
}

std::string_view AtlasNameOf(const Texture& texture) {
    const std::vector<std::string_view> parts = Split(texture.Name(), '-');
    // The last part but one: "atlas-farm-0" gives "farm". A name without a dash is taken whole.
    return parts.size() < 2 ? std::string_view(texture.Name()) : parts[parts.size() - 2];
}

}

void GDC::CreateCheckObject() {
    // One is enough, so further calls add nothing.
    if (Scenes::Find<GDC>(true)) return;
    SceneObject& host = SceneObject::Create("Atlas Counter");
    Scenes::KeepAcrossScenes(host);
    host.AddComponent<GDC>();
}

std::string GDC::Hierarchy(const SceneObject& object) {
    return object.Parent() ? Hierarchy(*object.Parent()) + '.' + object.Name() : object.Name();
}

void GDC::PlaceTexture(const Texture& texture) {
    // Compares addresses, so a texture that many objects use is counted once.
    if (std::ranges::count(textures, &texture, &Ref<const Texture>::Get)) return;
    textures.push_back(&texture);
    if (!IsAtlas(texture)) return;
    if (std::string_view name = AtlasNameOf(texture); !name.empty() && !std::ranges::count(atlases, name))
        atlases.emplace_back(name);
}

void GDC::OnFrame() {
    // Starts at 10, so the first check comes after ten seconds and later ones half a second apart.
    secondsToCheck -= Clock::Delta();
    if (secondsToCheck >= 0) return;
    secondsToCheck = secondsBetweenChecks;
    if (!Statistics::IsFirstWaveLog()) Destroy(&GetObject());
    else if (Scenes::ActiveName() != Startup::FirstScene) Check();
}

std::vector<GDC::User> GDC::FindUsers() {
    std::vector<User> users;
    auto note = [&](const Component& user, const Texture* texture) {
        if (texture) users.push_back({&user.GetObject(), texture});
    };
    for (Image* image : Scenes::FindAll<Image>())
        if (image->IsEnabled() && image->GetSprite()) note(*image, image->GetSprite()->GetTexture());
    for (RawImage* image : Scenes::FindAll<RawImage>())
        if (image->IsEnabled()) note(*image, image->GetTexture());
    for (SpriteRenderer* renderer : Scenes::FindAll<SpriteRenderer>())
        if (renderer->GetSprite()) note(*renderer, renderer->GetSprite()->GetTexture());
    return users;
}

void GDC::Check() {
    auto clear = [this] { textures.clear(), atlases.clear(); };
    clear();
    const std::vector<User> users = FindUsers();
    for (const User& user : users) PlaceTexture(*user.texture);
    // Equal counts mean one page for each atlas. Two pages of "farm" and a loose texture make 3
    // textures against 1 atlas, which is reported.
    if (atlases.size() < textures.size()) Log::Error(Report(users));
    clear();
}

std::string GDC::Report(std::span<const User> users) const {
    std::string report = Format("textures: {0} .. ", textures.size());
    for (const Texture* texture : textures) report += texture->Name() + "; ";

    for (const std::string& atlas : atlases) {
        // The dashes on both sides keep "farm" from matching "atlas-farmland-0".
        auto isPage = [&](const Texture* texture) { return texture->Name().find('-' + atlas + '-') != atlas.npos; };
        if (auto pages = std::ranges::count_if(textures, isPage); pages >= 2)
            report += Format("\r\nAtlas {0}: {1}\r\n", atlas, pages);
    }
    for (const Texture* texture : textures) {
        if (IsAtlas(*texture)) continue;
        report += Format("\r\n{0}: ", texture->Name());
        // Matched by name, so textures that share a name list the same users.
        for (const User& user : users)
            if (user.texture->Name() == texture->Name()) report += "\r\n" + Hierarchy(*user.object);
        report += "\r\n";
    }
    return report;
}
