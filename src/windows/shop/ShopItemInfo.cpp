/*
 * Works out on what terms the player can buy a kind, and puts them into words. Info takes the pack
 * and the verdict from the shop data and derives the priority that the list is sorted by.
 * ShopItemInfo copies an Info and adds the texts; for a refused kind ExplainRefusal picks the mode
 * and the reason. Both are snapshots: new terms need a new object.
 */
#include "windows/shop/ShopItemInfo.h"

#include "core/language/ExLocalization.h"
#include "economy/shop/ComponentShopData.h"
#include "economy/shop/NewsReport.h"
#include "state/entities/PlayerEntities.h"
#include "ui/bars/CounterNumber.h"
#include "ui_widgets/messages/SoaringText.h"

using enum CanBuyResult;

// Puts whatever can be bought first, then refused kinds, and those at their limit last.
static float Penalty(CanBuyResult result) {
    if (result == Success) return 0;
    return HasAny(result, FailLimitReached) ? 1000 : 500;
}

// A message may list several keys.
static std::string LocalizeEach(std::string_view message, const std::string& parent) {
    std::string text;
    for (std::string_view listed : Split(message, ',')) {
        const std::string_view key = Trim(listed);
        text += (key == "FailNeedParent" ? Language::Get(key, parent) : Language::Get(key)) + " ";
    }
    return std::string(Trim(text));
}

ShopItem::Info::Info(EntityData& kind, bool pump)
    : Data(&kind), ShopData(kind.GetData<ComponentShopData>()), Pack(ShopData->GetPack()), Buyable(ShopData->CanBuy()),
      Pump(pump) {
    // While no pack applies the first one stands in, so the list of packs must not be empty.
    const int level = Pack ? Pack->level : ShopData->ShopPacks().front()->level;
    // Id 250 at level 12 gives 12.25 when it can be bought, 512.25 when refused and 1012.25 at its
    // limit. The id only settles ties within a level as long as it is below 1000.
    Priority = float(kind.id) / 1000 + float(level) + Penalty(Buyable);
}

ShopItem::Info* ShopItem::Info::Of(const RowData& row) {
    Info* drawn = row.As<ShopItemInfo>();
    return drawn ? drawn : row.As<Info>();
}

ShopItem::ShopItemInfo::ShopItemInfo(const Info& row)
    : Info(row), FinalPack(ShopData->GetPackLast()), ClosestPack(ShopData->GetPackClosest()),
      Name(ExLocalization::CapitalLocalize(Data->Name())), IsNew(NewsReport::IsNewEntity(Data)),
      owned(ShopData->OwnedCount()) {
    if (Pack) PriceText = GroupedNumber(Pack->Price());
    if (!Buyable.IsSuccess()) ExplainRefusal();
    else if (FinalPack && FinalPack->maxSelfCount > 0) CountText = Format("{0}/{1}", owned, FinalPack->maxSelfCount);
}

void ShopItem::ShopItemInfo::ExplainRefusal() {
    // When the level is lacking too, the parent is left to ExplainLevel, whose message can list
    // both.
    if (HasAny(Buyable.Type, FailNeedParent) && !HasAny(Buyable.Type, FailInsufficientLevel)) {
        Mode = Modes::NeedLevel;
        Description = StateOfParents(*ShopData, ParentName());
        if (Description.empty()) Description = Language::Get("FailNeedParent", ParentName());
    } else if (!ClosestPack) {
        Mode = Modes::BoughtOut;
        // Only a custom refusal on its own brings its message; combined with other reasons it
        // falls under the limit text.
        Description = Buyable.Type == FailCustom ? Language::Get(Buyable.Message) : Language::Get("FailLimitReached");
    } else {
        Mode = Modes::NeedLevel;
        ExplainLevel();
    }
}

std::string ShopItem::ShopItemInfo::StateOfParents(const ComponentShopData& shop, const std::string& name) {
    // Asked first, so a parent still in work is named as the reason even if others are full.
    if (shop.IsParentInWork()) return Language::Get("shop_yard_in_work", name);
    return shop.HasAnyParent() ? Language::Get("shop_yard_full", name) : "";
}

std::string ShopItem::ShopItemInfo::ParentName() const {
    for (const EntityBuildData* pack : ShopData->ShopPacks())
        if (pack->Parent) return ExLocalization::CapitalLocalize(pack->Parent->Name());
    return {};
}

void ShopItem::ShopItemInfo::ExplainLevel() {
    const int firstLevel = ShopData->ShopPacks().front()->level;
    // Both together mean that the present allowance is used up and a later pack needs a higher
    // level, so that pack's level is named and not the first one's.
    if (HasAny(Buyable.Type, FailInsufficientLevel) && HasAny(Buyable.Type, FailLimitReached))
        Description = Language::Get("FailInsufficientLevel", ClosestPack->level);
    else Description = Format(LocalizeEach(Buyable.Message, ParentName()), firstLevel);
    // Whoever has reached the first level sees his allowance as used up: with 3 owned it reads
    // "3/3".
    if (Player::Current()->Level() >= firstLevel) CountText = Format("{0}/{0}", owned);
}

int ShopItem::ShopItemInfo::LevelNeeded() const {
    if (!HasAny(Buyable.Type, FailLimitReached | FailInsufficientLevel)) return 0;
    // The first pack with room for one more beyond those owned decides.
    for (const EntityBuildData* pack : ShopData->ShopPacks())
        if (pack->HasRoom(owned)) return pack->level;
    return 0;
}

std::string ShopItem::ShopItemInfo::Refusal() const {
    const int level = LevelNeeded();
    // Whoever has just bought one isn't told that he lacks the level for it.
    const std::string_view levelKey = owned > 0 ? "shop_more_at_level" : SoaringText::needLevelKey;
    // Without a level to name, the reason that the constructor found is used.
    return SoaringText::Named(Data->Name(), level > 0 ? Language::Get(levelKey, level) : Description);
}
