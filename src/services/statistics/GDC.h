#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Texture;
}

// While somebody wants this device's log, it reports the textures in use that cost draw calls of their own: those
// outside an atlas, and further pages of one. Otherwise it leaves at its first check.
class GDC : public Component {
    OBJECT(GDC, Component)
public:
    static void CreateCheckObject();
    // As "root.child.object".
    static std::string Hierarchy(const SceneObject& object);

    void PlaceTexture(const Texture& texture);
    void OnFrame() override;

private:
    struct User {
        const SceneObject* object;
        const Texture* texture;
    };

    static std::vector<User> FindUsers();
    void Check();
    std::string Report(std::span<const User> users) const;

    float secondsToCheck = 10;
    // Of the check that runs, each once.
    std::vector<Ref<const Texture>> textures;
    std::vector<std::string> atlases;
};
