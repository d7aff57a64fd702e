/*
 * Looks up a character's template by scanning the scene's list of characters, backwards for a name
 * and forwards for an entity kind.
 */
#include "state/characters/CharacterPrefabs.h"

#include "engine/object/Fields.h"
#include "state/entities/EntityData.h"

FIELDS(CharacterPrefabs::Character, Name, Entity, Prefab)
FIELDS(CharacterPrefabs, Prefabs)

SceneObject* CharacterPrefabs::GetByName(std::string_view name) {
    if (instance)
        for (const Character& character : instance->Prefabs | std::views::reverse)
            if (character.Name == name) return character.Prefab;
    return nullptr;
}

SceneObject* CharacterPrefabs::GetByEntity(int kindId) {
    // An entry without an entity is skipped here and can be found by name alone.
    if (instance)
        for (const Character& character : instance->Prefabs)
            if (character.Entity && character.Entity->id == kindId) return character.Prefab;
    return nullptr;
}
