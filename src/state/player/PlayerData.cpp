/*
 * Keeps JSON values under the keys of registered areas, in two stores: one is returned as this
 * section's part of the profile, the other goes to a device preference. The areas are shared by
 * all players, while the stores, the pass reached and the unread keys belong to each object. A
 * load fills both stores and serves the early areas in BeforeDeserialize, the main ones in
 * Deserialize; a save asks the areas for values and updates the stores.
 */
#include "state/player/PlayerData.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"

FIELDS(PlayerData)

static constexpr std::string_view globalPreference = "cdt_global";

struct PlayerData::Area {
    std::string key;
    // Empty when no owner was named, and the area then lives until it is unsubscribed; a Ref whose
    // object has gone ends it.
    std::optional<Ref<const Object>> owner;
    SaveFunction save;
    LoadFunction load;
    CustomDataOptions options;
    bool unsubscribed = false;

    bool IsAlive() const { return !unsubscribed && (!owner || *owner); }
};

// Walk a copy: its functions may subscribe and unsubscribe.
std::vector<std::shared_ptr<PlayerData::Area>>& PlayerData::Areas() {
    static std::vector<std::shared_ptr<Area>> areas;
    std::erase_if(areas, [](const auto& area) { return !area->IsAlive(); });
    return areas;
}

bool PlayerData::SerializationSubscribe(std::string_view key, const Object* owner, SaveFunction save, LoadFunction load,
                                        CustomDataOptions options) {
    if (std::ranges::any_of(Areas(), [&](const auto& area) { return area->key == key; })) return false;
    auto area = std::make_shared<Area>(Area{std::string(key), {}, std::move(save), std::move(load), options});
    if (owner) area->owner = Ref<const Object>(owner);
    Areas().push_back(area);

    // Also in the middle of a load: a module that missed its turn would save its defaults over the value.
    PlayerData* data = Current();
    // The phase is asked too, because reached still says Main from the load before until
    // BeforeDeserialize runs. With reached at Early, a main area isn't loaded here but waits for
    // Deserialize.
    if (data && data->GetPlayer()->LoadingPhase() > Player::LoadPhase::BeforeLoad && data->reached >= PassOf(*area))
        if (std::string failure = data->Load(*area); !failure.empty()) Log::Error(failure);
    return true;
}

void PlayerData::SerializationUnsubscribe(std::string_view key) {
    for (const auto& area : Areas())
        if (area->key == key) area->unsubscribed = true;
}

JsonObject PlayerData::Serialize() {
    bool atHome = GetPlayer() == Player::Active();
    for (const auto& area : std::vector(Areas())) {
        // A skipped area keeps its former value in the store, and so in what is returned.
        if (!area->IsAlive() || !area->save || unreadKeys.contains(area->key)) continue;
        if (!atHome && !area->options.SavedWhileVisiting) continue;
        Guarded(this, [&] {
            if (JsonValue value = area->save(*GetPlayer()); value.IsNull()) ValuesOf(*area).Remove(area->key);
            else ValuesOf(*area).Set(area->key, value.DeepCopy());
        });
    }
    if (globalValues.Count() > 0) Preferences::SetText(globalPreference, globalValues.ToJson());
    else Preferences::Delete(globalPreference);
    return values;
}

void PlayerData::BeforeDeserialize(const JsonObject& json) {
    JsonObject global = JsonObject::FromJson(Preferences::GetText(globalPreference));
    values = json ? json : JsonObject();
    globalValues = global ? global : JsonObject();
    unreadKeys.clear();
    RunPass(Pass::Early);
}

void PlayerData::Deserialize(const JsonObject&) { RunPass(Pass::Main); }

PlayerData::Pass PlayerData::PassOf(const Area& area) {
    return area.options.CallBeforeDeserialize ? Pass::Early : Pass::Main;
}

JsonObject& PlayerData::ValuesOf(const Area& area) {
    return area.options.scope == CustomDataOptions::Scope::Global ? globalValues : values;
}

void PlayerData::RunPass(Pass pass) {
    // Set before the walk, which goes over a copy: an area that one of the local player's load
    // functions subscribes meanwhile is loaded by SerializationSubscribe instead.
    reached = pass;
    std::string failures;
    for (const auto& area : std::vector(Areas()))
        if (area->IsAlive() && PassOf(*area) == pass)
            if (std::string failure = Load(*area); !failure.empty())
                failures.append(failures.empty() ? "" : "\n").append(failure);
    // Thrown after the whole pass, so that one area's failure doesn't keep the others from their
    // values.
    if (!failures.empty()) throw std::runtime_error(failures);
}

std::string PlayerData::Load(const Area& area) {
    try {
        if (area.load) area.load(*GetPlayer(), ValuesOf(area)[area.key].DeepCopy());
        unreadKeys.erase(area.key);
        return {};
    } catch (...) {
        unreadKeys.insert(area.key);
        return Format("Error deserializing {0}: {1}", area.key, FailureText());
    }
}
