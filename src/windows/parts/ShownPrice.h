#pragma once

namespace Engine {
class SceneObject;
class Text;
}

// The price on a speed-up button, or that it is free. It is asked for with every tick, and a price is written
// only when it has changed by more than the tolerance.
class ShownPrice {
public:
    explicit ShownPrice(double leastChange) : tolerance(leastChange) {}

    void Show(double price, SceneObject& icon, Text& text);
    void Forget() { lastPrice = -1; }

private:
    double tolerance;
    double lastPrice = -1;
};
