#pragma once

#include "ui/lists/GUIItem.h"

namespace Engine {
class Button;
}
class UIStatsInfo;
struct Profile;
struct Save;

// One stored save of a profile, and the way to play on from it.
class UISavePanel : public GUIItem {
    OBJECT(UISavePanel, GUIItem)
public:
    // Without the list's sound: a profile unfolds many at once.
    using GUIItem::Init;
    void Init(const Profile& owner, const Save& save);
    void Deinit() override;

private:
    Ref<Text> dateSave;
    Ref<Button> saveBtn;
    Ref<UIStatsInfo> stats;
};
