#pragma once

#include "state/player/PlayerStored.h"

class Tutorial;

// How often the local player has begun each tutorial, and which ones run now.
class Tutorials : public PlayerStored<Tutorials> {
    OBJECT(Tutorials, PlayerStoredBase)
public:
    // With the play count. OnEnd isn't raised for those that a load cancels.
    static inline Event<Tutorial&, int> OnBegin, OnEnd;
    // Once a frame.
    static inline Event<> OnUpdate;

    // In the order in which they began.
    static const std::vector<Ref<Tutorial>>& ActiveTutorials();
    static bool IsPlaying(const Tutorial* tutorial);
    static int PlayCount(const Tutorial* tutorial);
    static void PlayeCountSet(const Tutorial& tutorial, int count);
    // Counts the lessons that a player of that level has behind him.
    static void PassLessonsBelow(int level);

    std::string_view GetNameShort() const override { return "tut"; }
    std::string_view GetNameFull() const override { return "Tutorials"; }
    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

    void OnWake() override;
    void OnFrame() override;

private:
    friend class Tutorial;
    static void Begin(Tutorial& tutorial);
    static void Stop(Tutorial& tutorial);
    static std::string PlayerOnCanSave(bool& allowed);
    static void PassLessonsOfOldFarm(Player& player, bool isFirstLoad);
    static void CancelingPlaying(Player& player, bool isFirstLoad);

    static inline std::vector<Ref<Tutorial>> activeTutorials;
    static inline bool executeEvents = true;
    static inline std::optional<uint64_t> updatedFrame;

    std::map<std::string, int> playCount;
};
