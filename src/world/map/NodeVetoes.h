#pragma once

#include "engine/object/Event.h"

class IMapObject;
class Node;

// Rules for where any object may stand, each a bool(IMapObject&, Node&). It is subscribed to like a hook, but those
// after the first refusal aren't asked.
class NodeVetoes {
public:
    template <auto Veto, class Owner> void Add(Owner* owner) { vetoes.Add<&AskMember<Veto, Owner>>(owner); }
    template <auto Veto> void Add() { vetoes.Add<&Ask<Veto>>(); }
    template <auto Veto, class Owner> void Remove(Owner* owner) { vetoes.Remove<&AskMember<Veto, Owner>>(owner); }
    template <auto Veto> void Remove() { vetoes.Remove<&Ask<Veto>>(); }

    bool Allow(IMapObject& object, Node& node) const {
        bool allowed = true;
        vetoes.CallWhile([&] { return allowed; }, object, node, allowed);
        return allowed;
    }

private:
    template <auto Veto, class Owner>
    static void AskMember(Owner* owner, IMapObject& object, Node& node, bool& allowed) {
        allowed = std::invoke(Veto, owner, object, node);
    }
    template <auto Veto> static void Ask(IMapObject& object, Node& node, bool& allowed) {
        allowed = Veto(object, node);
    }

    Event<IMapObject&, Node&, bool&> vetoes;
};
