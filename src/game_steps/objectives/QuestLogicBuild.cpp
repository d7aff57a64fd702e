/*
 * Completes when the player owns Count buildings of a kind or of a category. The number isn't
 * stored but counted afresh from the farm's entities, so the events for a confirmed site, a
 * finished building and a new entity all lead to Check(), which counts again. Separately, pack
 * holds the price of the next building and decides whether the objective is shown as ready.
 * StartListening turns a relative Count into an absolute one, and Serialize saves it.
 */
#include "game_steps/objectives/QuestLogicBuild.h"

#include "core/language/ExLocalization.h"
#include "core/language/Language.h"
#include "economy/production/ComponentJobQueueData.h"
#include "economy/shop/ComponentShopData.h"
#include "economy/shop/EntityBuildData.h"
#include "economy/shop/ExShop.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "entities/collectables/EntityMorphable.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/objectives/ObjectiveParts.h"
#include "state/entities/EntityDatabase.h"
#include "state/entities/PlayerEntities.h"
#include "windows/shop/ShopWindow.h"

FIELDS(QuestLogicBuild, SelectionType, Data, Category, Count, AutomaticSpeedUp, IncludeIncomplete)
CONSTANTS(QuestLogicBuild, Name, Description)

std::string QuestLogicBuild::ObjectiveName() const {
    if (SelectionType == Selection::ByCategory) return EntityDatabase::Instance().GetCategoryName(Category);
    return Data ? Data->Name() : "null";
}

std::string QuestLogicBuild::Autoname() const { return "Build: " + ObjectiveName(); }

// Counting

bool QuestLogicBuild::Matches(const EntityData& kind) const {
    // A kind is matched by identity: it has to be the very object that Data refers to.
    return SelectionType == Selection::ByCategory ? kind.Category() == Category : &kind == Data;
}

double QuestLogicBuild::GetProgress() const {
    const PlayerEntities* farm = PlayerEntities::Current();
    if (!farm) return 0;
    // A site is listed while the finger still carries it, and also beside the new building that takes its place.
    auto counts = [this](const EntityBase* entity) {
        auto* site = dynamic_cast<const EntityBuilder*>(entity);
        // Whatever isn't a site counts. A site counts only with IncludeIncomplete, and only
        // between being set down and being built; outside that span it would count too early, or
        // twice.
        return !site || (IncludeIncomplete && site->IsSet() && !site->IsBuilt());
    };
    auto count = [&](const auto& owned) { return double(std::ranges::count_if(owned, counts)); };
    return SelectionType == Selection::ByCategory ? count(farm->GetEntities(Category))
                                                  : count(farm->GetEntities(Data.Get()));
}

// More than the shop will ever sell him.
bool QuestLogicBuild::ShouldAbandon() {
    const auto* shop = SelectionType == Selection::ByKind && Data ? Data->GetData<ComponentShopData>() : nullptr;
    const int asked = AskedCount();
    // For five asked, each pack must say whether it has room at 4, the number owned just before
    // the last purchase, and a single yes keeps the quest. A kind without packs isn't judged by
    // this, and a goal that is already reached doesn't drop the quest either.
    return shop && !shop->ShopPacks().empty() && GetProgress() < asked &&
           std::ranges::none_of(shop->ShopPacks(), [&](EntityBuildData* terms) { return terms->HasRoom(asked - 1); });
}

void QuestLogicBuild::StartListening() {
    // A Count of -2 with three owned becomes 3 + 2 = 5. It has to be stored: worked out anew each
    // time, the goal would move away with every building. Left negative, it would count as reached
    // at once in OnObjectiveStart. A second call changes nothing, as Count is no longer negative.
    Count = AskedCount();
    heard.To<&QuestLogicBuild::OnConfirm>(EntityBuilder::OnGlobalConfirm);
    heard.To<&QuestLogicBuild::OnBuilt>(EntityBuilder::OnGlobalBuilt);
    heard.To<&QuestLogicBuild::Check>(EntityBase::OnEntityCreate);
    heard.To<&QuestLogicBuild::OnItemChanged>(PlayerItems::OnGlobalItemsUpdate);
    RefreshReady();
}

void QuestLogicBuild::OnObjectiveStart() {
    if (GetProgress() >= Count) Complete();
}

void QuestLogicBuild::OnOwnerEnd() { pack = nullptr; }

void QuestLogicBuild::Check(const EntityBase& entity) {
    if (!Matches(entity.GetEntityData()) || !ObjectiveParts::IsLocal(entity)) return;
    pack = nullptr;  // the next one may cost more
    OnProgressUpdate();
    if (GetProgress() >= Count) Complete();
}

void QuestLogicBuild::OnConfirm(EntityBuilder& site, bool confirmed) {
    if (confirmed) Check(site);
    if (!AutomaticSpeedUp || !Matches(site.GetEntityData()) || !ObjectiveParts::IsLocal(site)) return;
    // A site without a job queue, or with no job in it, is left as it is.
    if (auto* jobs = site.GetData<ComponentJobQueueData>(); jobs && jobs->GotJob()) jobs->DoCurrentJob();
}

// Whether he could pay

void QuestLogicBuild::OnItemChanged(int itemId, double, SceneObject*) {
    // While no price is known, a change of any item is a reason to ask for it again. Once it is
    // known, only the item it is paid in matters.
    if (!pack || itemId == pack->Item.Id()) RefreshReady();
}

void QuestLogicBuild::RefreshReady() {
    // The price is asked for only while pack is empty, which is why Check() and OnOwnerEnd() clear
    // it. Without Data, pack stays empty and the objective isn't ready.
    if (!pack && Data) pack = ExShop::GetPack(Data);
    SetIsProgressReady(pack && PlayerItems::Current()->CanRemoveItem(pack->Item));
}

// What the player sees

std::optional<QuestActions::Objective> QuestLogicBuild::GetObjectivesInfo() {
    const std::string name = ObjectiveName();
    Sprite* icon = SelectionType == Selection::ByKind && Data ? Data->icon.Get() : nullptr;
    return QuestActions::Objective(this, Language::Get("QuestBuild") + ": " + ExLocalization::CapitalLocalize(name),
                                   Language::Get(name + "_info"), icon, GetProgress(), Count);
}

void QuestLogicBuild::Show() {
    const PlayerEntities* farm = PlayerEntities::Current();
    if (!farm) return;
    auto isSite = [this](const EntityBuilder& site) { return Matches(site.GetEntityData()); };
    // The first thing that can be pointed at ends the search: a site, then, for a single kind, an
    // entity that will turn into it. The shop is the last resort, opened at the category or at the
    // kind.
    if (ObjectiveParts::PointAt(*this, farm->GetEntities<EntityBuilder>(isSite))) return;
    if (SelectionType == Selection::ByCategory) return ShopWindow::Show(Category);
    auto becomesIt = [this](const EntityMorphable& entity) { return Data && entity.Target() == Data; };
    if (!ObjectiveParts::PointAt(*this, farm->GetEntities<EntityMorphable>(becomesIt))) ShopWindow::Show(Data.Get());
}

// Saving

JsonObject QuestLogicBuild::Serialize() {
    JsonObject json = Base::Serialize();
    json.Set("c", Count);
    return json;
}

void QuestLogicBuild::Deserialize(const JsonObject& json) {
    Base::Deserialize(json);
    // The range reaches below zero because a save may hold a Count that StartListening hasn't
    // resolved yet. Without "c" the configured Count stays.
    Count = json.GetWithin("c", Count, -ObjectiveParts::MostProgress, ObjectiveParts::MostProgress);
}
