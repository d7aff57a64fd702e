#pragma once

#include "core/language/StringLocale.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class BadgeItemPrefab;
class CheckBoxButton;
class DatabaseEntry;
class EntityData;
class GUIList;
class MobPrefabPool;
class NewsReport;
class Player;

struct CharacterDialogue {
    RECORD(CharacterDialogue)
    Ref<EntityData> Character;
    StringLocale Dialogue;
};

struct LeveledCharacterDialogue : CharacterDialogue {
    RECORD(LeveledCharacterDialogue, CharacterDialogue)
    int Level = 1;
};

// Celebrates a new level, with its rewards and all that it opens. It comes by itself, as soon as the player isn't
// busy, and if he leaves before that, at his next start. The rewards were given before; their flight to the counters
// waits until it closes.
class UILevelUpInterface : public WindowBase {
    OBJECT(UILevelUpInterface, WindowBase)
public:
    static constexpr int NoLevel = -1;

    // For the levels from the one to the other, both included. No level means the player's.
    static void Show(int fromLevel, int toLevel);
    static void Show(int level = NoLevel) { Show(NoLevel, level); }
    // Each level gets its own turn, in the order in which they came.
    void OpenLevelUpWindow(int level);

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void OnLevelUp(Player& player);
    void OnLevelUpAnimation(Player&, int level) { OpenLevelUpWindow(level); }
    void AwaitTurn();
    void TakeTurn();
    void MarkAsSeen();

    JsonValue SaveUnseen() const;
    void LoadUnseen(Player& player, const JsonValue& saved);

    void ShowRewards();
    void ShowNews(const NewsReport& report);
    BadgeItemPrefab& AddNewsTile(const DatabaseEntry& entry, std::string_view text = "");
    void ShowDialogue();
    void ShowSocialControls();
    void LogIn();

    Ref<Button> takeButton, fbButton;
    Ref<SceneObject> sharePanel;
    Ref<CheckBoxButton> checkBoxFB;
    Ref<GUIList> newItemPanel, rewardItems;
    Ref<SceneObject> newsSection;  // hidden when the level opens nothing
    Ref<Text> levelText, levelMessageText, dialogueText;
    Ref<MobPrefabPool> characterParent;
    CharacterDialogue dialogueDefault;
    std::vector<LeveledCharacterDialogue> dialoguesBylevel;
    Ref<SceneObject> celebration;  // plays whenever it is shown

    int fromLevel = NoLevel, toLevel = NoLevel;
    std::deque<std::pair<int, int>> waitingLevels;  // ranges, both ends included
    int firstUnseen = NoLevel;                      // the player has this level, and it was never shown
};
