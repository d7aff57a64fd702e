#pragma once

#include "core/data/TypeSerialized.h"
#include "game_steps/achievements/AchievementLine.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Frame;
}
class PooledScrollPanel;

// The achievements, those first that can be claimed. While there is nothing to claim it gives way to another window,
// if one is named.
class UIAchievementInterface : public WindowBase {
    OBJECT(UIAchievementInterface, WindowBase)
public:
    static UIAchievementInterface* Instance() { return instance; }

    // Also with nothing to claim. For the button of that other window.
    void ForceOpen();
    void ShowAll();
    void LoadAll() { isLoading = false; }
    // The line that shows it. None while it is out of sight, unless the list may scroll there.
    AchievementLine* GetLine(const Achievement* achievement, bool scroll);
    PooledScrollPanel* AchievementsPool() const;
    void CloseWindow() { Close(); }
    // The places of those that can be claimed. It also writes the counter.
    std::vector<int> FirstDone();

    // Moves an element down to `newval`, in steps that grow with the distance.
    Routine UpdateScroll(Ref<Frame> element);
    static int AnimationDurationByCount(float distance);

    void OnWake() override;

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void OnLineShown(IPooledScrollPanelItem& line);
    void OnLineHidden(IPooledScrollPanelItem& line);
    Routine Load();

    static inline Ref<UIAchievementInterface> instance;
    static inline bool forceOpen = false;

    Ref<Button> closeButton;
    Ref<Text> doneCount;
    Ref<PooledScrollPanel> achievementsPool;
    TypeSerialized windowWhenNothingDone;

    std::vector<Ref<AchievementLine>> allAchievments;
    std::vector<AchievementLine::Info> sortedList;
    float currentX = 0, newval = 0;
};
