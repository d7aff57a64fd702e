#pragma once

#include "state/player/PlayerStored.h"

struct CustomDataOptions {
    enum class Scope { Player, Global };

    // Loaded before any section is read.
    bool CallBeforeDeserialize = false;
    // Only for a module that ignores the loads of other players: others hold the friend's values during a visit.
    bool SavedWhileVisiting = false;
    // Global values belong to the device, whoever plays.
    Scope scope = Scope::Player;
};

// Room in the profile for modules that have no section: a JSON value under a key. Values whose key nobody has
// registered are kept.
class PlayerData : public PlayerStored<PlayerData> {
    OBJECT(PlayerData, PlayerStoredBase)
public:
    static constexpr std::string_view Key = "cdt";

    // Null stands for no value, both ways. Friends' profiles are loaded through the same function.
    using SaveFunction = std::function<JsonValue(Player&)>;
    using LoadFunction = std::function<void(Player&, const JsonValue&)>;

    // False when the key is taken. It is free again when the owner, if there is one, has gone. Where the local
    // player's value has been read already, it is loaded at once.
    static bool SerializationSubscribe(std::string_view key, const Object* owner, SaveFunction save, LoadFunction load,
                                       CustomDataOptions options = {});
    static void SerializationUnsubscribe(std::string_view key);

    std::string_view GetNameShort() const override { return Key; }
    std::string_view GetNameFull() const override { return "Custom Data"; }
    bool CanSave() const override { return Player::IsCurrent(GetPlayer()); }
    JsonObject Serialize() override;
    void BeforeDeserialize(const JsonObject& json) override;
    void Deserialize(const JsonObject& json) override;

private:
    enum class Pass { None, Early, Main };
    struct Area;

    static std::vector<std::shared_ptr<Area>>& Areas();
    static Pass PassOf(const Area& area);
    JsonObject& ValuesOf(const Area& area);
    void RunPass(Pass pass);
    // Gives the failure's text.
    std::string Load(const Area& area);

    JsonObject values, globalValues;
    Pass reached = Pass::None;
    // Their modules don't hold what is stored, and must not write over it.
    std::set<std::string> unreadKeys;
};
