/*
 * Builds Profile, Gaming and Save values from the service's JSON, with defaults for missing
 * fields. Each level builds the list below it through NewestFirst, and LastSave relies on that
 * order.
 */
#include "online/remote/Profile.h"

// The service keeps far fewer, and may send any number.
static constexpr size_t mostRecords = 100;

template <class Record> static std::vector<Record> NewestFirst(const JsonObject& records) {
    std::vector<Record> list;
    for (const JsonMember& member : records) list.emplace_back(member.value.AsObject());
    // The highest id counts as the newest: 3, 9, 5 become 9, 5, 3. Sorting comes before the cut,
    // so only the lowest ids are dropped.
    std::ranges::stable_sort(list, std::greater(), &Record::id);
    if (list.size() > mostRecords) list.resize(mostRecords);
    return list;
}

Save::Save(const JsonObject& json)
    : id(json.Get("id", 0)), level(json.Get("level", "")), coin(json.Get("coin", "")), gem(json.Get("gem", "")),
      DateTime(json.Get("T", "")), gmt(json.Get("GMT", "")) {}

Gaming::Gaming(const JsonObject& json)
    : id(json.Get("id", 0)), deviceId(json.Get("device_id", 0)), LastSaveNum(json.Get("last_save_num", 0)),
      model(json.Get("model", "")), create(json.Get("create", "")), update(json.Get("update", "")),
      gmt(json.Get("GMT", "")), saves(NewestFirst<Save>(json.GetObject("saves"))) {
    // A save is loaded by its gaming's id as well as its own, so it must carry both once it is
    // copied out of this list.
    for (Save& save : saves) save.myGaming = id;
}

Profile::Profile(const JsonObject& json)
    : id(json.Get("id", 0)), date(json.Get("create", "")), gmt(json.Get("GMT", "")), isOld(json.Get("old", 0) == 1),
      gamings(NewestFirst<Gaming>(json.GetObject("gamings"))) {}

int Profile::SaveCount() const {
    int count = 0;
    for (const Gaming& gaming : gamings) count += int(gaming.saves.size());
    return count;
}

// The pointer leads into this profile's own lists, so it must not outlive them.
const Save* Profile::LastSave() const {
    for (const Gaming& gaming : gamings)
        if (const Save* save = gaming.GetLastSave()) return save;
    return nullptr;
}
