#pragma once

#include "support/GameTest.h"

class EntityBase;
class EntityData;
class EntityProducer;
class EntityYard;

// The game as it is shipped, from its loading screen on, and a player who may look at anything but has only a finger
// to act with. What can't be reached with it fails the test.
class PlayTest : public GameTest {
protected:
    using Producers = std::vector<EntityProducer*>;

    void Launch();
    // As play --level does.
    void Launch(int level);
    // A script as play --touches takes it.
    static void Play(std::string_view touches);
    // The game quits, time passes, and it starts again: every object is a new one afterwards.
    void LeaveFor(double seconds);

    static int Level();
    static double Count(std::string_view item);
    static EntityData& Kind(std::string_view name);
    // A construction site is listed under what it builds, but is neither a producer nor a yard.
    static Producers All(std::string_view kind);
    static EntityProducer& The(std::string_view kind) { return *All(kind).at(0); }
    static EntityYard& Yard(std::string_view kind);

    // Each of these begins and ends with no window open.
    void Harvest();
    void Sow(std::string_view seed, const Producers& fields);
    void Make(EntityProducer& building, std::string_view product);
    void Collect(EntityProducer& building);
    void Feed(EntityYard& yard, std::string_view product) { Serve(yard, product); }
    void Gather(EntityYard& yard) { Serve(yard, ""); }
    void Buy(std::string_view kind, Vector3 place);
    void Unwrap(std::string_view kind);

    // Takes the rewards of new levels, and closes whatever else is open.
    void Tidy();
    void ScrollTo(Vector3 point);
    void TapOn(const EntityBase& entity);

private:
    void AwaitVillage();
    void Serve(EntityYard& yard, std::string_view product);
    void Sweep(std::string_view product, const std::vector<const EntityBase*>& way);
    SceneObject& ShopRow(EntityData& kind);
};
