#pragma once

#include "engine/ui/Envelope.h"
#include "engine/ui/NamedCalls.h"
#include "engine/ui/PointerEvent.h"

namespace Engine {

class Panel;

// Its frame is its place for the finger, and at least 9 mm wide and high; it needs no graphic. Pressed, its tree sinks
// by the lower edge of its face, or shrinks a little when there is no such edge.
class Button : public Envelope, public IPressHandler, public IClickHandler {
    OBJECT(Button, Envelope)
public:
    // A click calls what data names in "onClick", then these subscribers, then the listeners.
    Event<> OnClick;
    void AddListener(Callback<> listener) { listeners.push_back(std::move(listener)); }
    // Subscribers too; what data names stays.
    void RemoveAllListeners();
    // As a finger would.
    virtual void Click();

    // One that is not is grey and swallows its touches. One that is switched off leaves them to those above it.
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value);

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent&) override { Click(); }
    bool TakesTouches() const override { return true; }
    bool TakesNearTouches() const override { return interactable; }
    void Apply(Appearance& appearance) const override;
    void OnDisable() override;

private:
    Panel* Face() const;
    void SetSunk(float value);
    Routine Rise();

    NamedCalls onClick;
    bool interactable = true;
    bool sinks = true;  // not for a backdrop, or one that a clip moves
    Ref<Panel> face;    // the panel on its own object, unless another is named

    std::vector<Callback<>> listeners;
    bool pressed = false;
    float sunk = 0;
    RoutineHandle rising;
};

}
