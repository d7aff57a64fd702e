/*
 * Keeps the pictures of one promoted game in step with a listing, and picks among those that are
 * ready. Deserialize passes the listed files to UpdatePromo, which creates, refreshes or drops
 * entries of _files. RandomPromo and PromoReady then see just the files of one type that IsLoaded
 * accepts.
 */
#include "services/promotion/GamePromo.h"

#include "core/collections/ExList.h"
#include "core/platform/BundleManager.h"
#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "online/network/BundleDataApps.h"

FIELDS(GamePromo)

// Far above what any server lists: each entry is looked up among all.
static constexpr size_t mostFiles = 100;

std::vector<LoadedBase*> GamePromo::ReadyPromos(PromoType type) const {
    std::vector<LoadedBase*> ready;
    for (LoadedBase* file : _files)
        if (file->type == type && file->IsLoaded()) ready.push_back(file);
    return ready;
}

LoadedBase* GamePromo::RandomPromo(PromoType type) {
    const std::vector<LoadedBase*> ready = ReadyPromos(type);
    if (ready.empty()) return nullptr;
    // Set after the empty check, so a failed pick doesn't count as shown.
    _lastShowTime = Clocks::Time();
    return ExList::GetRandom(ready);
}

std::vector<Ref<LoadedBase>> GamePromo::NotLoadedPromos() const {
    std::vector<Ref<LoadedBase>> missing;
    for (LoadedBase* file : _files)
        if (!file->IsLoaded()) missing.push_back(file);
    return missing;
}

bool GamePromo::CanBeRewarded() const {
    if (Rewarded) return false;
    const BundleDataApps* applications = ExBundleDataApps::Applications(BundleManager::CurrentBundle());
    return applications && applications->CanCheckApp(Bundle);
}

void GamePromo::Delete() {
    // The list owns the files, so each must be deleted before clear destroys it.
    for (LoadedBase* file : _files) file->Delete();
    _files.clear();
}

JsonObject GamePromo::Serialize() const {
    JsonObject json{{"bundle", Bundle},  {"store_link", StoreLink}, {"name", Name},           {"percent", Percent},
                    {"mode", Mode},      {"game_id", GameID},       {"installed", Installed}, {"rewarded", Rewarded},
                    {"clicked", Clicked}};
    if (_files.empty()) return json;
    JsonArray files;
    // Written last first: a, b, c becomes c, b, a.
    for (size_t i = _files.size(); i-- > 0;) files.Add(_files[i]->Serialize());
    json.Set("files", files);
    return json;
}

void GamePromo::Deserialize(const JsonObject& json) {
    Bundle = json.Get("bundle", "");
    StoreLink = json.Get("store_link", "");
    Name = json.Get("name", "");
    Percent = json.Get<uint8_t>("percent", 0);
    Mode = json.Get<uint8_t>("mode", 0);
    UpdatePromo(_files, json.GetArray("files"));
    json.Read("installed", Installed);
    json.Read("rewarded", Rewarded);
    json.Read("clicked", Clicked);
}

void GamePromo::UpdatePromo(Files& files, const JsonArray& listed) {
    if (listed) {
        // Zero marks a file as not listed, until Deserialize below gives it a percent again. With
        // a and b held and just b listed at 40, a stays at 0 and goes. A file listed with percent
        // 0 goes too.
        for (LoadedBase* file : files) file->Percent = 0;
        for (const JsonValue& value : listed) {
            const JsonObject json = value.AsObject();
            // A name listed twice finds the entry made the first time, and the later values win.
            auto known = std::ranges::find(files, json.Get("filecode", ""), &LoadedBase::Name);
            if (known == files.end()) {
                // At the limit new names are skipped, while known ones further down the list are
                // still refreshed.
                if (files.size() >= mostFiles) continue;
                Owned<LoadedBase> created = LoadedBase::Create(json);
                if (!created) continue;
                files.push_back(std::move(created));
                known = std::prev(files.end());
            }
            (*known)->Deserialize(json);
        }
    }
    for (LoadedBase* file : files)
        if (file->Percent == 0) file->Delete();
    // Without a list no percent was reset: a file at 40 leaves the list here, but the loop above
    // didn't call its Delete.
    std::erase_if(files, [&](const Owned<LoadedBase>& file) { return !listed || file->Percent == 0; });
}
