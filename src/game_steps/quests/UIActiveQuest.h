#pragma once

#include "engine/scene/Component.h"

class GUIList;
class Player;
class QuestActions;
class QuestActionsOrder;
class QuestData;
class UiActiveQuestButton;

// The running quests on the main display. It hides its list, so it stands on another object.
class UIActiveQuest : public Component {
    OBJECT(UIActiveQuest, Component)
public:
    static void ResetList();
    // A button tells what is new until it has been looked at, though the list is built anew with each quest that moves.
    static void RemoveFromNew(const QuestData* quest);
    static void RememberProgress(const QuestActions& stage, std::string progress);

    // Only while no window is open, and at home.
    void ActivateQuestsPanel();
    void DeactivateQuestsPanel();
    // Builds the list anew, unless a button is just leaving: that one does it then.
    void Reset();

    void OnWake() override;

private:
    template <class Each> void ForRows(Each each) const;
    void ForgetNew();
    std::string ProgressOf(const QuestActions& stage) const;
    void OnAfterLoaded(Player& player, bool first);
    void OnActiveChanged(Player& player);
    void OnQuestBegin(QuestActionsOrder& order, bool isNew);
    void OnQuestComplete(QuestActionsOrder& order);
    void OnWindowClosed();

    static inline Ref<UIActiveQuest> instance;

    Ref<GUIList> questGuiList;
    std::vector<Ref<const QuestData>> _newtList;
    std::vector<std::pair<Ref<const QuestActions>, std::string>> progresses;
};
