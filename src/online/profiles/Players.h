#pragma once

#include "engine/object/Event.h"
#include "engine/scene/Component.h"

class Player;
class SocialData;

// Visits to friends' farms. The local player lives on beside the friend's, switched off, and is loaded anew at home.
// From the first save until a load has ended a veil takes all touches: what was done meanwhile would be lost.
class Players : public Component {
    OBJECT(Players, Component)
public:
    static Players* Instance() { return instance; }
    // Whose farm is shown, or on its way.
    static Player* ActiveOrLoading();
    static bool IsLoading() { return isLoading; }

    // The gaming id of a player who was visited, or came home, and didn't load.
    static inline Event<int> OnLoadFailed;

    // Stays where he is, and says so, when the own farm can't be saved first.
    static void LoadFriend(const SocialData& person);
    // With the check, nothing happens at home or while a load runs.
    static void ReturnHome(bool check = true);
    void ShowLoadErrorMessage(int gamingId);
    // It lies over the whole game, and takes all touches and the back key.
    static void ShowVeil(bool isShown);

    void OnWake() override;

private:
    static Routine Visit(Ref<Player> host, std::string id);
    static Routine ComeHome();
    static void BeginLoad();
    static Routine EndOfLoad(RoutineHandle load);
    static void OnBeforeLoad(Player&, bool);
    static void Unload();
    void KeepBackKey();

    static inline Ref<Players> instance;
    static inline Ref<Player> visited;  // null at home, and on the way there
    static inline std::vector<Ref<Player>> playersToUnload;
    static inline bool isLoading = false;

    Ref<SceneObject> veilTemplate, veil;
    RoutineHandle journey;
};
