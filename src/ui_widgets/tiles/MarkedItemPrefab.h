#pragma once

#include "ui_widgets/tiles/ItemPrefab.h"

class ModeSwitcher;
class UITweener;

// A needed item that looks done when enough is owned, and can have a mark stamped on it.
class MarkedItemPrefab : public ItemPrefab {
    OBJECT(MarkedItemPrefab, ItemPrefab)
public:
    enum class ItemMode : uint8_t { Marked, NotMarked };

    using ItemPrefab::Init;
    void Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
              bool useFontColorSettings) override;
    void Init(const DatabaseEntry* entry, double needed, double owned, bool isActive, bool) override;
    // Its animator stands still for the delay, in seconds.
    void Init(const DatabaseEntry* entry, double needed, double owned, float delay, bool isActive);

    // Shows the mark, and plays all tweens of the tile after the delay.
    virtual void ShowMark(float delay);

    ItemMode Mode() const { return ItemMode(ModeIndex()); }
    void SetMode(ItemMode value) { SetModeIndex(int(value)); }

    void OnWake() override;

protected:
    int ModeIndex() const;
    // In full, also when it is the present one.
    void SetModeIndex(int index);

private:
    void HoldAnimation(float seconds);

    Ref<SceneObject> Mark;
    Ref<Animator> Anims;
    Ref<ModeSwitcher> modes;

    std::vector<Ref<UITweener>> tweeners;
    RoutineHandle holding;
};
