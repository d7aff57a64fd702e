#pragma once

#include "ui_widgets/tiles/ItemPrefab.h"

// One reward of a gift box. Its picture waits for the first piece to arrive; its count eases up to the real one.
class UILootboxItem : public ItemPrefab {
    OBJECT(UILootboxItem, ItemPrefab)
public:
    static const int32_t AnimHit;

    Ref<Animator> Animations;
    Ref<Engine::Text> nameText;

    using ItemPrefab::Init;

    bool IsPaused() const;
    void Pause();
    void Unpause();
    void Hit(double actualCount) { ShowHit(visibleCount * 0.8 + actualCount * 0.2); }
    void LastHit(double actualCount) { ShowHit(actualCount); }

    // Without the way to where it comes from, which would leave the box.
    void ShowHint() override;

    void OnEnable() override;

private:
    void ShowHit(double count);

    double visibleCount = 1;
};
