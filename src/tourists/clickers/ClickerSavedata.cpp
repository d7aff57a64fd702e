/*
 * Counts the outstanding collects of each group and gives them back with time: OnFrame does so
 * during play, Deserialize for the time away, and GiveAllBack after a level-up or a change of
 * date. During play the manager is then asked to fill the map again. Install hooks this up to the
 * player's events; after a load the filling waits until the areas have been applied.
 */
#include "tourists/clickers/ClickerSavedata.h"

#include "core/time/Clocks.h"
#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "tourists/clickers/ClickerManager.h"
#include "world/areas/AreaManager.h"

FIELDS(ClickerSavedata)

static constexpr double secondsPerMinute = 60, secondsBetweenPasses = 60;
static constexpr int mostOutstanding = 1'000'000;

// RestoreSpeed is the number of minutes for one collect, so a larger value restores more slowly.
static double RestoreSeconds(const ClickerGroup& group) { return group.RestoreSpeed.Value() * secondsPerMinute; }

static void FillMap() {
    if (ClickerManager* manager = ClickerManager::Instance()) manager->Activate();
}

void ClickerSavedata::Install() {
    Player::OnBeforeLoad.AddOnce<&ActivateAfterAreas>();
    Player::OnLevelUp.AddOnce<&OnLevelUp>();
}

void ClickerSavedata::ActivateAfterAreas() { AreaManager::OnAreasApplied.AddOnce<&Activate>(); }

void ClickerSavedata::Activate() {
    FillMap();
    // Subscribed anew before each load, so that areas applied at other times don't fill the map.
    AreaManager::OnAreasApplied.Remove<&Activate>();
}

void ClickerSavedata::OnLevelUp(Player& player) {
    if (Player::IsCurrent(&player)) Current()->GiveAllBack();
}

void ClickerSavedata::GiveAllBack() {
    clicksList.clear();
    FillMap();
}

const ClickerSavedata::ClickInfo* ClickerSavedata::Find(const ClickerGroup* group) const {
    for (const ClickInfo& record : clicksList)
        if (record.Group == group) return &record;
    return nullptr;
}

void ClickerSavedata::AddClick(ClickerGroup* group) {
    if (!group) return;
    // Only a group's first click starts its clock; later ones just raise the count. With a
    // RestoreSpeed of 5, three quick taps fall due about 5, 10 and 15 minutes after the first.
    for (ClickInfo& record : clicksList)
        if (record.Group == group) return void(++record.Clicks);
    clicksList.push_back({group, 1, Clock::Now() + RestoreSeconds(*group)});
}

int ClickerSavedata::GetClicks(const ClickerGroup* group) const {
    const ClickInfo* record = Find(group);
    return record ? record->Clicks : 0;
}

double ClickerSavedata::GetNextTimeAppear(const ClickerGroup* group) const {
    const ClickInfo* record = Find(group);
    // Rounds up: 130 gives 180, while 120 stays as it is.
    return record ? std::ceil(record->NextDecrease / secondsBetweenPasses) * secondsBetweenPasses : -1;
}

bool ClickerSavedata::ClickInfo::GiveBack(double now) {
    const int before = Clicks;
    const double interval = Group ? RestoreSeconds(*Group) : 0;
    // A group that is gone or has no positive interval gives everything back. The loop below is
    // then not entered, which matters because its step wouldn't advance.
    if (interval <= 0) Clicks = 0;
    // Several may be due at once. With 3 clicks, an interval of 300 and NextDecrease at 1000, a
    // now of 1400 takes 2 and leaves the next at 1600.
    for (; Clicks > 0 && now >= NextDecrease; NextDecrease += interval) --Clicks;
    return Clicks < before;
}

void ClickerSavedata::OnFrame() {
    const double now = Clock::Now();
    if (now - lastCheck < secondsBetweenPasses || !Player::IsCurrent(GetPlayer())) return;
    lastCheck = now;
    // By place: whatever hears of a new entity may save, and so empty the list.
    for (size_t i = clicksList.size(); i-- > 0;)
        if (i < clicksList.size() && clicksList[i].GiveBack(now) && ClickerManager::Instance())
            ClickerManager::Instance()->ActivateAuto(clicksList[i].Group);
    // Used-up records go only after the loop, which still reads the group from them.
    std::erase_if(clicksList, [](const ClickInfo& record) { return record.Clicks < 1; });
}

JsonObject ClickerSavedata::Serialize() {
    JsonObject json{{"t", Clocks::DateTimeNow().ToBinary()}};
    if (GetPlayer()->IsDateChangedNow()) GiveAllBack();
    JsonArray records;
    for (const ClickInfo& record : clicksList)
        if (record.Group) records.Add(JsonObject{{"i", record.Group->Index()}, {"c", record.Clicks}});
    if (records.Count() > 0) json.Set("c", records);
    return json;
}

void ClickerSavedata::Deserialize(const JsonObject& json) {
    clicksList.clear();
    const ClickerManager* manager = ClickerManager::Instance();
    // After a change of date the list stays empty, as everything has come back.
    if (!manager || GetPlayer()->IsDateChanged()) return;

    const int minutesAway = TruncateTo((Clocks::DateTimeNow() - GetPlayer()->LastSave()) / secondsPerMinute);
    for (const JsonValue& element : json.GetArray("c")) {
        const JsonObject saved = element.AsObject();
        ClickerGroup* group = manager->FindGroup(saved.Get("i", -1));
        // Of two records for one group the first that was kept counts. The division below relies
        // on the positive RestoreSpeed.
        if (!group || group->RestoreSpeed.Value() <= 0 || Find(group)) continue;
        // Whole intervals only, but at least one comes back with each load. With a RestoreSpeed of
        // 5 and 23 minutes away it is 4, so 6 saved clicks leave 2.
        const int back = std::max(1, minutesAway / group->RestoreSpeed.Value());
        if (int left = saved.GetWithin("c", 0, 0, mostOutstanding) - back; left > 0)
            clicksList.push_back({group, left, Clock::Now() + RestoreSeconds(*group)});
    }
}
