#pragma once

#include "engine/scene/Component.h"
#include "state/items/DisplayType.h"

class Player;

// Answers a collect where it happened: what the local player gains from something on the map rises from there, as its
// picture and its count. What comes at once stands in a column, a line for each kind.
class RisingGains : public Component {
    OBJECT(RisingGains, Component)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Gain {
        int kind;
        double count;
        Vector3 place;
    };

    void OnShown(Player& player, int kind, double count, SceneObject* source, DisplayType display, bool);
    Routine ReleaseWaiting();
    Routine Rise(Gain gain, int line);  // counted from the lowest

    Ref<SceneObject> label;  // a template with an image and a text, which animates itself
    float seconds = 1.4f, lineHeight = 48;

    std::vector<Gain> waiting;
};
