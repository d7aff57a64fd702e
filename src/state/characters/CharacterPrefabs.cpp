#include "state/characters/CharacterPrefabs.h"

#include "engine/object/Fields.h"

FIELDS(CharacterPrefabs::Character, Name, Entity, Prefab, StillPrefab)
FIELDS(CharacterPrefabs, Prefabs)

SceneObject* CharacterPrefabs::GetByName(std::string_view name) {
    if (instance)
        for (const Character& character : instance->Prefabs | std::views::reverse)
            if (character.Name == name) return character.Prefab;
    return nullptr;
}
