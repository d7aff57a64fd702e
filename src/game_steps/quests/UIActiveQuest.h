#pragma once

#include "engine/scene/Component.h"

class GUIList;
class Player;
class QuestActionsOrder;
class QuestData;
class UiActiveQuestButton;

// The running quests on the main display. It hides its list, so it stands on another object.
class UIActiveQuest : public Component {
    OBJECT(UIActiveQuest, Component)
public:
    static void ResetList();
    // Its button has been looked at.
    static void RemoveFromNew(const QuestData* quest);

    // Only while no window is open, and at home.
    void ActivateQuestsPanel();
    void DeactivateQuestsPanel();
    // Builds the list anew, unless a button is just leaving: that one does it then.
    void Reset();

    void OnWake() override;

private:
    template <class Each> void ForRows(Each each) const;
    void ForgetNew() { _newtList.clear(); }
    void OnAfterLoaded(Player& player, bool first);
    void OnActiveChanged(Player& player);
    void OnQuestBegin(QuestActionsOrder& order, bool isNew);
    void OnQuestComplete(QuestActionsOrder& order);
    void OnWindowClosed();

    static inline Ref<UIActiveQuest> instance;

    Ref<GUIList> questGuiList;
    std::vector<Ref<const QuestData>> _newtList;
};
