#pragma once

#include "engine/scene/Component.h"

// Shows one child of its object, or with -1 none. Data and clips write the index as objectIndexSerialized, which
// spreads the indices so that the values between two keys mean no child.
class GameObjectSwitcher : public Component {
    OBJECT(GameObjectSwitcher, Component)
public:
    int ObjectIndex() const { return objectIndex; }
    void SetObjectIndex(int value);
    bool IsValidObjectIndex(int index) const { return index == -1 || IsInRange(index, ChildCount()); }

    static bool IsInRange(int value, int count) { return value >= 0 && value < count; }
    // 0 is 150, 1 is 600, 2 is 1350; -1 is 0.
    static float ConvertToSerialization(int index);
    // Whether the value stands for that index exactly.
    static bool ConvertFromSerialization(float serializedValue, int& index);

    void OnLoaded() override { ConvertFromSerialization(objectIndexSerialized, objectIndex); }
    void OnEnable() override;
    void OnLateFrame() override;

private:
    int ChildCount() const { return int(GetObject().Children().size()); }
    void SetChildActive(int index, bool active);
    void SwitchTo(int index);

    float objectIndexSerialized = ConvertToSerialization(0);
    int objectIndex = 0;
};
