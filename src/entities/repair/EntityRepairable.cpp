/*
 * Runs a ruin from the first tap to the finished building. RepairTap leads to the dialog, and
 * TryRepair pays and puts the recipe in the job queue, with a tent as the view if one is used.
 * When the job has ended, the next tap unpacks: the products are claimed and Appear swaps the tent
 * for the building. Without a tent OnRepairFinished completes it alone. The flags isRepaired,
 * isRepairing and isOpening steer all of this, and must be right before a view is created, because
 * the view is chosen by them.
 */
#include "entities/repair/EntityRepairable.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "core/time/Delay.h"
#include "economy/experience/PlayerExperience.h"
#include "economy/pricing/Payment.h"
#include "economy/production/ComponentJobQueueData.h"
#include "engine/object/Fields.h"
#include "entities/construction/EntityBuilder.h"
#include "entities/repair/Repairs.h"
#include "presentation/switching/ModeSwitcher.h"
#include "state/entities/ComponentAnimatorData.h"
#include "state/items/PlayerItems.h"
#include "state/player/Player.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/dialogs/parts/UIDialogVideo.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/areas/AreaManager.h"
#include "world/objects/ComponentMapObjectData.h"
#include "world/objects/MapObject.h"

FIELDS(EntityRepairable, RepairedRequired, uncompletedQuestTag, UseTent, soundOnUnpack, soundOnUnpackDelay)

void EntityRepairable::Init() {
    Base::Init();
    // The data can leave the condition empty, and the code below uses it without asking.
    if (!RepairedRequired) RepairedRequired = Make<UnlockConditionQuests>();
    RepairedRequired->Init(GetPlayer());
    anim = GetData<ComponentAnimatorData>();
    jobs = GetData<ComponentJobQueueData>();
    map = GetData<ComponentMapObjectData>();
    // Stays null without a queue or without recipes; then a tap does nothing and TryRepair
    // refuses.
    if (jobs) repairInfo = jobs->GetRecipe(Item::ExperienceID());
    if (jobs && !repairInfo && !jobs->RecipeList.empty()) repairInfo = jobs->RecipeList.front().Get();
    if (map) map->SetDraggable(false);
    Listen(!isRepaired);
}

void EntityRepairable::OnDestroy(bool) { RepairedRequired->Unsubscribe(); }

// The tap handler uses up every tap, so it must go however the repair came about.
void EntityRepairable::Listen(bool isBroken) {
    // Stopping first makes a repeated call harmless: no handler is bound twice.
    heard.Stop();
    if (!isBroken) return;
    if (jobs) heard.To<&Self::OnRepairFinished>(jobs->OnProduceFinish);
    if (map) heard.To<&Self::RepairTap>(map->OnSelectFirst);
}

ItemCraftData* EntityRepairable::RepairInfo() const { return repairInfo; }
void EntityRepairable::SetRepairInfo(ItemCraftData* value) { repairInfo = value; }
ItemList EntityRepairable::GetPrice() const { return repairInfo ? repairInfo->Components : ItemList(); }
int EntityRepairable::Level() const { return RepairedRequired->HighestLevel(); }

int EntityRepairable::GetUnlockLevel() const {
    if (!repairInfo) return area ? area->Level : 1;
    // An area of level 5 and a recipe of level 8 give 8. Before the first view the area is
    // unknown, and the recipe alone counts.
    return area ? std::max<int>(area->Level, repairInfo->Level) : repairInfo->Level;
}

// The tap

bool EntityRepairable::RepairTap(bool isSelf) {
    if (!isSelf || !repairInfo) return true;
    // While the job runs a tap shows its progress; once it has ended, the same tap unpacks.
    if (isRepairing) HasJobEnded() ? Unpack() : GUIController::ShowProgress(this);
    else if (!isRepaired && MayBeRepairedNow() && !repairInfo->Components.empty()) ShowRepairDialog();
    return true;
}

// If not, the player is told why.
bool EntityRepairable::MayBeRepairedNow() {
    constexpr float levelSeconds = 1;
    // A recipe above the highest level can't be reached by playing, so no level is named.
    if (PlayerExperience::Maxlevel() < repairInfo->Level) return SoaringText::ShowTag("coming_soon"), false;

    const bool isAreaLocked = area && !area->Unlocked();
    // A locked area takes the place of the quest check, but the level is still compared below, so
    // the player hears of that too. The last line then refuses in any case.
    if (isAreaLocked) {
        if (area->IsClickable()) AreaManager::SelectArea(*area);
    } else if (!RepairedRequired->IsUnlocked(true, uncompletedQuestTag, uncompletedQuestTag)) {
        return false;
    }
    const int level = GetUnlockLevel();
    if (GetPlayer()->Level() < level) return SoaringText::ShowLocked(Name(), level, levelSeconds), false;
    return !isAreaLocked;
}

void EntityRepairable::ShowRepairDialog() {
    const ItemList price = Item::Clones(GetPrice());
    GUIController::Elements elements{GUIController::AddItemsListBuy(Language::Get(Name() + "_info"), price)};
    if (Item reward = UIDialogVideo::RewardToward(price))
        elements.push_back(GUIController::AddVideoButton("item_repair", {}, reward));
    elements.push_back(
        GUIController::AddButtonBlue(ExLocalization::CapitalLocalize("repair"), {this, [this] { TryRepair(false); }}));
    elements.push_back(GUIController::AddButtonRed(ExLocalization::CapitalLocalize("cancel")));
    GUIController::ShowDialog(Language::Get(Name()), elements);
}

// The work

bool EntityRepairable::TryRepair(bool forced) {
    if (isRepaired || isRepairing || !repairInfo || !Repairs::IsAtHome(*this)) return false;
    PlayerItems& storages = *PlayerItems::Get(GetPlayer());
    // Forced skips the removal. The payment for a shortage comes back that way, so the components
    // aren't taken a second time.
    if (!forced && !storages.RemoveItems(repairInfo->Components, ViewGameObject())) {
        Payment::Pay(repairInfo->Components, {this, [this] { TryRepair(true); }}, {}, ViewGameObject());
        return false;
    }
    PlayPurchase(GetEntityData());
    // Nothing to wait for, or no queue to wait in: the product is given at once, and neither tent
    // nor unpacking follows.
    if (repairInfo->Time < 1 || !jobs) {
        storages.AddItem(repairInfo->Item, ViewGameObject(), ProcessMethod::Reject);
        SetIsRepaired(true);
        return true;
    }

    // Set before the view is made again, because ViewObjectInstantiate picks the tent by this
    // flag.
    isRepairing = true;
    jobs->AddJob(*repairInfo);
    if (ViewObject()) {
        if (UseTent) {
            ViewObjectDestroy();
            ViewObjectCreate();
        } else {
            Refresh();
        }
        OnConfirm(true);
    }
    if (map) map->OnObjectSelect();
    return true;
}

// An empty queue counts as ended, and so does a missing one, or the ruin could never be unpacked.
bool EntityRepairable::HasJobEnded() const { return !jobs || jobs->GotDrop() || !jobs->GotJob(); }

// What doesn't fit stays in the queue, and doesn't hold up the repair.
void EntityRepairable::ClaimProducts() {
    if (jobs) jobs->ClaimDropAll({.onlyAll = true});
}

void EntityRepairable::OnRepairFinished() {
    if (isRepaired) return;
    if (UseTent) {
        // With a tent the job's end only changes its look; the repair waits for the tap.
        if (auto* tent = GetViewComponent<TentViewController>()) tent->SetIsComplete(true);
    } else if (Repairs::IsAtHome(*this)) {
        // Nothing that the queue raises during the claim can come back here. The repairing flag
        // falls before SetIsRepaired, whose refresh passes both flags to the animator.
        Listen(false);
        ClaimProducts();
        isRepairing = false;
        SetIsRepaired(true);
    }
}

// Unpacking

void EntityRepairable::Unpack() {
    constexpr uint8_t blockPriority = 200;
    // A second tap while the tent opens must not claim or play anything again.
    if (std::exchange(isOpening, true)) return;
    // Appear withdraws this block once the building stands.
    if (UseTent && map) map->IsClickableSet(this, false, blockPriority);
    ClaimProducts();
    Listen(false);
    PlayUnpacking();
    OnFinalClick();
    // Without a tent in the view nothing would call Build later, so the building appears right
    // away. Otherwise isOpening stays set until the tent is done.
    if (!GetViewComponent<TentViewController>()) Appear(false);
}

// The tent that was opening is gone, and its event with it. Not at once: the whole farm may be what is going.
void EntityRepairable::FinishOpeningSoon() {
    if (!isOpening) return;
    // Asked again inside, since Build may have finished the opening in the meantime.
    Delay::Call({this, [this] {
                     if (isOpening && Repairs::IsAtHome(*this)) Appear(false);
                 }});
}

void EntityRepairable::Appear(bool keepTent) {
    if (IsDestroyed()) return;
    isRepaired = true;
    // Cleared before the old view goes: its OnViewDisable would otherwise plan another opening,
    // and the new view would be a tent again.
    isRepairing = isOpening = false;
    Listen(false);
    if (auto* tentOnMap = GetViewComponent<MapObject>()) tentOnMap->SetEnabled(false);
    // When Build calls, the tent is only detached, so it outlives the change of view; in the other
    // cases it is destroyed.
    keepTent ? ViewObjectDetach() : ViewObjectDestroy();
    ViewObjectCreate();
    if (map) map->IsClickableReset(this);
    OnBoxOpen();
    TellRepaired();
}

void EntityRepairable::SetIsRepaired(bool value) {
    // An unchanged value rebinds and refreshes nothing, yet true still raises the events below.
    if (std::exchange(isRepaired, value) != value) {
        Listen(!value);
        Refresh();
    }
    if (value) TellRepaired();
}

void EntityRepairable::TellRepaired() {
    OnUnlocked();
    OnRepaired(*this);
    OnEntityRepaired(*this);
}

// The view

SceneObject* EntityRepairable::ViewObjectInstantiate(EntityData& kind) {
    EntityData* site = isRepairing && UseTent ? EntityBuilder::GetDatabaseEntry() : nullptr;
    return Base::ViewObjectInstantiate(site ? *site : kind);
}

void EntityRepairable::OnViewEnable() {
    // Looked up by position with each view, which is why the area's level counts only from then
    // on.
    area = AreaManager::FindArea(Position());
    FinishOpeningSoon();
    auto* tent = isRepairing ? GetViewComponent<TentViewController>() : nullptr;
    if (!tent) return Refresh();
    tent->SetSize(map ? map->WorldSize() : Vector3(1));
    // After a load the job may have ended frames before there was a view to tell.
    tent->SetIsComplete(HasJobEnded());
}

void EntityRepairable::Refresh() {
    if (auto* switcher = GetViewComponent<ModeSwitcher>()) switcher->SetMode(isRepaired ? 1 : 0);
    if (!anim) return;
    anim->SetBool("IsRepaired", isRepaired);
    anim->SetBool("IsRepairing", isRepairing);
}

// Saving

JsonObject EntityRepairable::Serialize() {
    JsonObject json = Base::Serialize();
    if (isRepaired) json.Set("r", true);
    json.Set("rp", isRepairing);
    return json;
}

void EntityRepairable::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    const bool hasWork = jobs && (jobs->GotJob() || jobs->GotDrop());
    // Where the key is absent, a job or a waiting product in the queue tells that it was being
    // repaired.
    const bool wasRepairing = json.Get("rp", hasWork);
    // Repairing without work: it was saved while its tent opened.
    const bool repaired = json.Get("r", false) || (wasRepairing && !hasWork);
    // Saved as repairing with a job, it goes on repairing. Saved as repairing with an empty queue,
    // it loads as repaired, and this flag is off.
    isRepairing = wasRepairing && !repaired;
    SetIsRepaired(repaired);
}
