/*
 * Keeps a child index and its serialized float in step. SetObjectIndex writes the float from the
 * index, while OnLateFrame reads back a float that something else may have changed. Both end in
 * SwitchTo, which touches just the old and the new child; OnEnable sets all of them.
 */
#include "presentation/switching/GameObjectSwitcher.h"

#include "engine/object/Fields.h"

FIELDS(GameObjectSwitcher, objectIndexSerialized)
METHODS(GameObjectSwitcher, ObjectIndex, SetObjectIndex)

static constexpr float Spread = 150;

float GameObjectSwitcher::ConvertToSerialization(int index) { return float(index + 1) * float(index + 1) * Spread; }

bool GameObjectSwitcher::ConvertFromSerialization(float serializedValue, int& index) {
    // Undoes the squaring: 600 / 150 is 4, whose root less 1 is index 1 exactly, while 900 gives
    // 1.449, so index 1 but false. The index is written either way, and OnEnable uses it
    // unchecked.
    float place = std::sqrt(serializedValue / Spread) - 1;
    index = TruncateTo(place);
    return std::fmod(place, 1.f) < 0.0001f;
}

void GameObjectSwitcher::SetObjectIndex(int value) {
    if (value == objectIndex) return;
    // Without this the next late frame would read the old index from the float and switch back.
    objectIndexSerialized = ConvertToSerialization(value);
    SwitchTo(value);
}

void GameObjectSwitcher::OnEnable() {
    ConvertFromSerialization(objectIndexSerialized, objectIndex);
    for (int child = ChildCount(); child-- > 0;) SetChildActive(child, child == objectIndex);
}

void GameObjectSwitcher::OnLateFrame() {
    int index;
    if (ConvertFromSerialization(objectIndexSerialized, index) && index != objectIndex && IsValidObjectIndex(index))
        SwitchTo(index);
}

void GameObjectSwitcher::SetChildActive(int index, bool active) {
    if (IsInRange(index, ChildCount())) GetObject().Children()[size_t(index)]->SetActive(active);
}

void GameObjectSwitcher::SwitchTo(int index) {
    // An index of -1 on either side is ignored by the range check in SetChildActive.
    SetChildActive(std::exchange(objectIndex, index), false);
    SetChildActive(index, true);
}
