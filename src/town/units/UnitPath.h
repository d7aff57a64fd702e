#pragma once

#include "core/text/StringHashed.h"

class UnitPathPosition;

enum class TransitionType {
    Normal,
    MoveAlong,  // both ways too, but never straight back
    OneWay,     // from Start to End
};
ENUM(TransitionType, Normal, MoveAlong, OneWay)

enum class FlipState : uint8_t { Unchanged, Right, Left };
ENUM(FlipState, Unchanged, Right, Left)

// Where units may walk inside a place: waypoints, and the ways between them.
//
//     "WalkPath": [ { "Start": "#trough", "End": "#gate" }, { "Start": "#gate", "End": "#door", "Type": "OneWay" } ]
class UnitPath {
public:
    RECORD(UnitPath)
    using Waypoints = std::vector<Ref<UnitPathPosition>>;

    struct Transition {
        RECORD(Transition)
        TransitionType Type = TransitionType::Normal;
        Ref<UnitPathPosition> Start, End;

        bool operator==(const Transition&) const = default;
    };

    // What a unit plays while it stands.
    struct AnimationState {
        RECORD(AnimationState)
        AnimationState() = default;
        explicit AnimationState(StringHashed name, float durationOffset = 0)
            : AnimationName(std::move(name)), DurationOffset(durationOffset) {}

        StringHashed AnimationName = "Idle";
        ::FlipState FlipState = ::FlipState::Unchanged;
        float DurationOffset = 0;  // seconds more to wait after it

        const std::string& Value() const { return AnimationName.Text(); }
        int32_t Hash() const { return AnimationName.Hash(); }
        operator std::string_view() const { return Value(); }
    };

    std::vector<Transition> WalkPath;

    // Once, before it is asked anything.
    void Init();
    bool IsEmtpy() const { return WalkPath.empty(); }
    const Waypoints& Nodes() const { return nodes; }

    // A neighbour that two ways lead to may be there twice, and is then chosen twice as often.
    Waypoints GetConnections(const UnitPathPosition* current, const UnitPathPosition* previous) const;
    static Waypoints GetLeastUsers(Waypoints list);
    Waypoints GetLeastUsers() const { return GetLeastUsers(nodes); }

    // Each gives none when there is no such waypoint.
    UnitPathPosition* GetRandom() const;
    UnitPathPosition* GetFirst() const;
    UnitPathPosition* GetNearest(Vector3 position) const;
    UnitPathPosition* GetOverlapping(Vector3 position) const;
    // One of the connections that have the fewest users. From nowhere it is the first waypoint, else the previous one.
    UnitPathPosition* GetNext(const UnitPathPosition* current, UnitPathPosition* previous) const;

    // At any height; the border belongs to it.
    static bool IsInside(const UnitPathPosition& node, Vector3 position);

private:
    struct NodeInfo {
        Ref<UnitPathPosition> Owner;
        Waypoints Connections;
        std::vector<Transition> Transitions;
        bool IsDynamic = false;  // its connections depend on where the unit came from

        void Add(const Transition& way);
    };

    void GatherConnections(const UnitPathPosition* current, const UnitPathPosition* previous, Waypoints& found) const;

    Waypoints nodes;
    std::map<uint64_t, NodeInfo> connections;  // by the waypoint's id
};
