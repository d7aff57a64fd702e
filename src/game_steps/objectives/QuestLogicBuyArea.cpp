/*
 * Completes when the area at AreaIndex is unlocked on the player's own land. The index is either
 * set by hand or, with Auto, chosen by Select() as the cheapest locked area below the player's
 * level. The start of the objective and the unlock event both decide through IsDone(). The area's
 * price also sets the size of the bonus reward.
 */
#include "game_steps/objectives/QuestLogicBuyArea.h"

#include "core/ExIcons.h"
#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/player/Player.h"
#include "world/areas/AreaManager.h"

FIELDS(QuestLogicBuyArea, Kind, AreaIndex, RewardPerCoin)
CONSTANTS(QuestLogicBuyArea, Name, Description)

Area* QuestLogicBuyArea::Target() const { return AreaManager::GetArea(AreaIndex); }
void QuestLogicBuyArea::SetTarget(Area* value) { AreaIndex = value ? value->Index() : -1; }

void QuestLogicBuyArea::InitObjectives(bool forced) {
    // A target that already exists is kept unless a new choice is forced.
    if (forced || !Target()) Select();
}

// What a save names stays, also once it is bought.
void QuestLogicBuyArea::Select() {
    if (Kind != Selection::Auto || IsLoaded) return;
    Area* cheapest = nullptr;
    double lowest = 0;
    const AreaManager* map = AreaManager::Instance();
    for (Area* area : map ? map->AllAreas() : AreaManager::AreaList()) {
        // The comparison is strict: at player level 5 an area of level 4 can be chosen and one of
        // level 5 can't. Without a player every area is passed over.
        if (!area || area->Unlocked() || !Player::Current() || area->Level >= Player::Current()->Level()) continue;
        const double price = area->BasicPrice();
        // Only a lower price replaces the choice, so of two equally cheap areas the earlier in the
        // list stays.
        if (cheapest && price >= lowest) continue;
        cheapest = area;
        lowest = price;
    }
    // When nothing qualified this stores -1, Target() finds no area, and ShouldAbandon() lets the
    // quest go.
    SetTarget(cheapest);
}

void QuestLogicBuyArea::OnQuestBegin() {
    // The choice is made again here, before the base begins, since levels and unlocked areas may
    // have changed after InitObjectives.
    Select();
    Base::OnQuestBegin();
}

void QuestLogicBuyArea::StartListening() { heard.To<&QuestLogicBuyArea::OnUnlocked>(Area::OnGlobalUnlocked); }
// During a visit the areas are the friend's.
bool QuestLogicBuyArea::IsDone() const { return Target() && Player::IsAtHome() && AreaManager::GetUnlocked(AreaIndex); }

void QuestLogicBuyArea::OnObjectiveStart() {
    if (IsDone()) Complete();
}

// An open area tells it again whenever a neighbour changes.
void QuestLogicBuyArea::OnUnlocked(Area& area, bool unlocked) {
    // IsComplete() is what keeps such a repeated event from completing the objective twice.
    if (!unlocked || area.Index() != AreaIndex || IsComplete() || !IsDone()) return;
    OnProgressUpdate();
    Complete();
}

std::optional<QuestActions::Objective> QuestLogicBuyArea::GetObjectivesInfo() {
    const Area* area = Target();
    const std::string name = area ? ExLocalization::CapitalLocalize(area->GetObject().Name()) : "???";
    return QuestActions::Objective(this, Language::Get("QuestBuyArea", name), Language::Get("QuestBuyArea_hint"),
                                   ExIcons::GetSprite(Icons::area), IsDone());
}

void QuestLogicBuyArea::Show() {
    constexpr Vector3 aboveSign{0, 2.8f, 0};
    if (Area* area = Target()) ExShow::ShowObject(OwnerActions(), &area->GetObject(), true, aboveSign);
}

ItemList QuestLogicBuyArea::GetBonusReward() {
    const Area* area = RewardPerCoin.empty() ? nullptr : Target();
    return area ? ObjectiveParts::Scaled(RewardPerCoin, area->BasicPrice()) : ItemList();
}

JsonObject QuestLogicBuyArea::Serialize() {
    JsonObject json = Base::Serialize();
    // A manual index belongs to the configuration, so it is neither saved nor overwritten by a
    // load.
    if (Kind == Selection::Auto) json.Set("i", AreaIndex);
    return json;
}

void QuestLogicBuyArea::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    if (Kind == Selection::Auto) AreaIndex = json.Get("i", -1);
}
