#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Listening.h"
#include "engine/system/Json.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Button;
class Text;
}
class Player;

// Asks the player to rate the game in its store: once a day at most, after he has gained experience, and never again
// once he has voted. What it knows is the local player's.
class UIVoteInterface : public WindowBase {
    OBJECT(UIVoteInterface, WindowBase)
public:
    // When the player is free.
    static void Show(Callback<> onVote = {});
    // Opens it. Who votes in it runs the function and is led to the store.
    void LoadData(Callback<> onVote);
    // When it is due, in some seconds.
    void ShowVoteInterface();
    bool IsVoteLevelReached() const;
    void ItemUpdate(int id, double difference);
    void Help();

    JsonObject Serialize(const Player& player);
    void Deserialize(const Player& player, const JsonObject& saved);

    void OnWake() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void OnStartingLevel(int level);
    double Experience() const;
    static void MarkAsShown();
    static bool WasShownThisDay();
    void Dismiss();
    void Report();
    void Vote();

    static inline bool didVote = false, shownToday = false;
    static inline int64_t lastShown = 0;  // on the game clock; 0 after a load
    static inline int showCount = 0;      // nothing raises it; older profiles may hold one

    Ref<Button> closeButton, reportButton, voteButton;
    Ref<Button> starsButton;  // the same as a vote, for whoever taps the stars
    Ref<Text> hintText;
    int ShowAtLevel = 6, ShowAtExperience = 20;  // the experience counts at exactly that level
    int maxShowCount = -1;                       // above 0, a stored count that high is saved as a vote

    Callback<> onClose;  // what a vote does
    Listening heard{this};
};
