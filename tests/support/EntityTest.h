#pragma once

#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "support/PlayerTest.h"

// A player with entities. Whatever loads here also waits until they are all shown and started; a load makes new ones,
// so look an entity up again afterwards.
class EntityTest : public PlayerTest {
protected:
    // Before the start. Adds an entity kind as its file would, in place of the village's of that name, and gives its
    // id, which the text may leave out. "factories/mill" files it in a folder.
    int EntityKind(std::string_view path, std::string_view json);
    static EntityData& Kind(std::string_view name);

    // Of the farm that is shown.
    static PlayerEntities& Entities() { return *PlayerEntities::Active(); }
    // Runs the frame in which it starts.
    template <class T = EntityBase> static T& Create(std::string_view kind, Vector3 position = {}) {
        return dynamic_cast<T&>(CreateAndStart(kind, position));
    }
    // The first of that kind.
    template <class T = EntityBase> static T& Find(std::string_view kind) { return dynamic_cast<T&>(FindFirst(kind)); }
    // Time passes in one jump; with a second or more, the components get their step.
    static void Pass(double seconds);

    Player& StartPlayer(std::string_view moreInScene = "");
    static void SaveAndReload();
    static void Restart(double secondsClosed = 0);
    static Player& VisitFriend(ProfileDictionary profile = {}, std::string_view userId = "");
    static void ReturnHome();
    // Loads the local player with this text as its entities' section; the load may fail.
    static void LoadEntities(std::string section);
    static void AwaitEntities();

private:
    static EntityBase& CreateAndStart(std::string_view kind, Vector3 position);
    static EntityBase& FindFirst(std::string_view kind);

    int nextKindId = 30'000;
};
