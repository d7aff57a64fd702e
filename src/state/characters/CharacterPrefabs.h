#pragma once

#include "engine/scene/Component.h"

class EntityData;

// The characters that windows show, by name.
class CharacterPrefabs : public Component {
    OBJECT(CharacterPrefabs, Component)
public:
    struct Character {
        RECORD(Character)
        std::string Name;
        Ref<EntityData> Entity;
        Ref<SceneObject> Prefab;  // its template
    };

    static CharacterPrefabs* Instance() { return instance; }
    // The template of the last one with that name; none also when the scene has no characters.
    static SceneObject* GetByName(std::string_view name);
    // That of the first one with that entity kind.
    static SceneObject* GetByEntity(int kindId);

    std::vector<Character> Prefabs;

    void OnWake() override { instance = this; }

private:
    static inline Ref<CharacterPrefabs> instance;
};
