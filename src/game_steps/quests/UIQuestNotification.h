#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvent.h"

class MobPrefabPool;
class QuestData;
class WindowBase;

// Whoever has a quest to offer, at the edge of the screen; a tap accepts it. It hides its panel, so that is an object
// below its own.
class UIQuestNotification : public Component, public IClickHandler {
    OBJECT(UIQuestNotification, Component)
public:
    static UIQuestNotification* Instance() { return instance; }

    bool CanShow() const;
    bool IsShown() const;
    void HideAll();
    void PendQuest(QuestData* quest);

    void OnWake() override;
    void OnPointerClick(PointerEvent&) override;

private:
    void OnQuestPending(QuestData& quest);
    Routine PendSoon(Ref<QuestData> quest);
    void OnWindowOpened(WindowBase& window);
    void OnRunnerStarted() { ShowPanel(false); }
    void OnWindowClosed();
    void ShowPanel(bool shown);

    static inline Ref<UIQuestNotification> instance;

    Ref<MobPrefabPool> Panel;

    Ref<QuestData> Quest;
};
