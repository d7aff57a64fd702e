/*
 * Lays the items of several groups end to end on one line of weights, and draws by picking a
 * random point on it. ParseListCached builds the line through Flatten and shares the one without a
 * formula between calls. ParseList gives a copy that may be used up: the static FindRandom draws
 * an entry from it, and Use then takes out what may not come again and closes the gaps, so that
 * the next draw sees only what is left.
 */
#include "quests/orders/WeightedList.h"

#include "engine/object/Fields.h"
#include "engine/system/Random.h"
#include "quests/orders/TaskData.h"
#include "state/items/ItemDatabase.h"
#include "state/player/Player.h"

FIELDS(WeightedItemBase, Weight, MaxCount, Arguments)
FIELDS(WeightedItems, minLevel, Size, Visibility, AllowDuplicates, Items)
FIELDS(WeightedItems::TagItem, Item, TagMask, TagMaskNegate)
FIELDS(WeightedList, CheckItemLevels, SourceList, Limitations)
FIELDS(WeightedList::Limitation, MaxCount, TagMask, TagMaskNegate)

std::vector<ItemData*> WeightedItems::GetItems() const {
    // A kind that two tag items yield gets two entries on the line, and so twice the chance;
    // drawing one doesn't by itself remove the other.
    std::vector<ItemData*> kinds;
    for (const TagItem& named : Items) {
        if (named.Item) kinds.push_back(named.Item);
        else
            std::ranges::copy(ItemDatabase::Instance().GetByTag(named.TagMask, named.TagMaskNegate),
                              std::back_inserter(kinds));
    }
    return kinds;
}

// LimitationParsed keeps a span into this list, so a returned copy would leave it dangling.
const std::vector<ItemData*>& WeightedList::Limitation::GetItems() const {
    return ItemDatabase::Instance().GetByTag(TagMask, TagMaskNegate);
}

// MaxCount may be a fraction, and is spent at 0 or below: 2.5 goes to 1.5, 0.5 and -0.5, which
// admits three draws.
WeightedList::LimitationParsed::LimitationParsed(const Limitation& owner)
    : Owner(&owner), Items(owner.GetItems()), MaxCount(owner.MaxCount.Evaluate({{"L", TaskData::ReferenceLevel()}})) {}

void WeightedList::ParsedList::Use(const WeightedItem& drawn) {
    // Index and group are taken before the first erase, since the reference may show another entry
    // afterwards.
    const size_t drawnIndex = size_t(&drawn - List.data());
    const WeightedItems* group = drawn.SourceList;
    for (LimitationParsed& limit : Limitations)
        if (limit.Covers(drawn.Item)) --limit.MaxCount;
    auto isSpent = [](const LimitationParsed& limit) { return limit.MaxCount <= 0; };

    // From the back, so that an erase moves only entries already visited, and drawnIndex holds
    // until it is reached.
    for (size_t i = List.size(); i-- > 0;) {
        WeightedItem& entry = List[i];
        // The count belongs to the group but is kept in each entry: with MaxCount 2, the first
        // draw leaves 1 on all of them, and the second removes them all.
        if (entry.SourceList == group) --entry.MaxCount;
        auto bars = [&](const LimitationParsed& limit) { return isSpent(limit) && limit.Covers(entry.Item); };
        bool goes = (i == drawnIndex && !group->AllowDuplicates) || entry.MaxCount < 1 ||
                    std::ranges::any_of(Limitations, bars);
        if (!goes) continue;

        MaxWeight -= entry.Weight;
        // Weights 2, 3 and 5 lie at 0-2, 2-5 and 5-10. Without the middle one, the last lies at
        // 2-7 and MaxWeight is 7.
        for (WeightedItem& later : std::span(List).subspan(i + 1)) {
            later.WeightLeft -= entry.Weight;
            later.WeightRight -= entry.Weight;
        }
        List.erase(List.begin() + ptrdiff_t(i));
    }
    // Only after the loop, which needs the spent limits to find the entries they bar.
    std::erase_if(Limitations, isSpent);
}

WeightedList::ParsedList WeightedList::Flatten(const Expression* formula, CustomArguments custom) {
    ParsedList parsed;
    for (WeightedItems& group : SourceList) {
        if (group.minLevel > levelParsed) continue;
        group.WeightLeft = parsed.MaxWeight;
        for (ItemData* kind : group.GetItems()) {
            if (!Admits(*kind)) continue;
            double weight = !formula ? group.Weight
                            : custom ? TaskData::CalculateWeightWithArguments(*formula, *kind, group, *custom)
                                     : TaskData::CalculateWeight(*formula, *kind, group);
            // A negative weight would pull the following edges back, and the search in FindRandom
            // needs them ascending.
            if (weight <= 0) continue;
            WeightedItem& entry = parsed.List.emplace_back();
            entry.Item = kind;
            entry.SourceList = &group;
            entry.Weight = weight;
            entry.MaxCount = group.MaxCount;
            entry.WeightLeft = parsed.MaxWeight;
            entry.WeightRight = parsed.MaxWeight += weight;
        }
        group.WeightRight = parsed.MaxWeight;
    }
    for (const Limitation& limit : Limitations) parsed.Limitations.emplace_back(limit);
    return parsed;
}

std::shared_ptr<const WeightedList::ParsedList> WeightedList::ParseListCached(const Expression* formula,
                                                                              CustomArguments custom) {
    if (levelParsed != TaskData::ReferenceLevel() || editionParsed != currentEdition) defaultList = nullptr;
    // Set before Flatten runs, which compares each group's minLevel with it.
    levelParsed = TaskData::ReferenceLevel();
    editionParsed = currentEdition;

    if (formula && formula->IsDefined()) return std::make_shared<ParsedList>(Flatten(formula, custom));
    if (!defaultList) defaultList = std::make_shared<ParsedList>(Flatten(nullptr, {}));
    return defaultList;
}

WeightedList::ParsedList WeightedList::ParseList(const Expression* formula, CustomArguments custom) {
    ParsedList own = *ParseListCached(formula, custom);
    for (LimitationParsed& limit : own.Limitations) limit = LimitationParsed(*limit.Owner);
    return own;
}

double WeightedList::GetTotalWeight(const Expression* formula, CustomArguments custom) {
    return ParseListCached(formula, custom)->MaxWeight;
}

const WeightedItem* WeightedList::FindRandom(const ParsedList& parsed) {
    if (parsed.List.empty()) return nullptr;
    const double point = Random::Value() * parsed.MaxWeight;
    // The last entry left answers unasked: rounding may have left the point in a gap, or beyond the line's end.
    size_t low = 0, high = parsed.List.size() - 1;
    // Binary search over stretches that include their left edge but not their right: with edges
    // 0-2, 2-5 and 5-10, point 4 hits the middle entry at once, and point 5 moves on to the last.
    while (low < high) {
        size_t middle = (low + high) / 2;
        const WeightedItem& entry = parsed.List[middle];
        if (point >= entry.WeightRight) low = middle + 1;
        else if (point >= entry.WeightLeft) return &entry;
        else high = middle;
    }
    return &parsed.List[low];
}

ItemData* WeightedList::FindRandom(const Expression* formula) {
    auto parsed = ParseListCached(formula);
    const WeightedItem* drawn = FindRandom(*parsed);
    return drawn ? drawn->Item : nullptr;
}

const WeightedItem* WeightedList::Find(const ParsedList& parsed, const ItemData* kind) {
    auto found = std::ranges::find(parsed.List, kind, &WeightedItem::Item);
    return found == parsed.List.end() ? nullptr : &*found;
}

// Returns a copy, because a line built for a formula is gone when this call ends.
std::optional<WeightedItem> WeightedList::Find(const ItemData* kind, const Expression* formula) {
    auto parsed = ParseListCached(formula);
    const WeightedItem* found = Find(*parsed, kind);
    return found ? std::optional(*found) : std::nullopt;
}

std::vector<ItemData*> WeightedList::GetItems() const {
    std::vector<ItemData*> kinds;
    for (const WeightedItems& group : SourceList)
        for (ItemData* kind : group.GetItems())
            if (Admits(*kind)) kinds.push_back(kind);
    return kinds;
}

bool WeightedList::CanBeProduced(const ItemData& kind) {
    return Player::Current() && kind.CanBeProduced(*Player::Current());
}
