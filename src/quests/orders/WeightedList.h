#pragma once

#include "core/formulas/Expression.h"
#include "quests/orders/QuestInfo.h"
#include "state/items/ItemData.h"

struct WeightedItemBase {
    RECORD(WeightedItemBase)
    virtual ~WeightedItemBase() = default;
    virtual std::vector<ItemData*> GetItems() const = 0;

    double Weight = 1;
    // The draws that the group may give for one order.
    int16_t MaxCount = 1;
    // For every formula that is evaluated for the group's items.
    std::vector<Expression::Arg> Arguments;
    // Its stretch on the line of all weights.
    double WeightLeft = 0, WeightRight = 0;
};

// A group of item kinds, each of which has the group's weight.
struct WeightedItems : WeightedItemBase {
    RECORD(WeightedItems, WeightedItemBase)

    // One kind, or without one all that match the tags.
    struct TagItem {
        RECORD(TagItem)
        Ref<ItemData> Item;
        ItemTags TagMask = -1, TagMaskNegate = 0;
    };

    // Repeats are kept.
    std::vector<ItemData*> GetItems() const override;

    int minLevel = 1;
    // What one position takes of an order's size budget.
    float Size = 1;
    QuestRewardVisibility Visibility = QuestRewardVisibility::Normal;
    // A kind that was drawn may come again.
    bool AllowDuplicates = false;
    std::vector<TagItem> Items;
};

// One kind of a group, on the line.
struct WeightedItem : WeightedItemBase {
    std::vector<ItemData*> GetItems() const override { return {Item}; }

    const WeightedItems* SourceList = nullptr;
    ItemData* Item = nullptr;
};

// Where an order kind draws items from. For drawing it is flattened into one line, for the local player as he is.
class WeightedList {
public:
    RECORD(WeightedList)

    // Caps the draws that fall on the kinds of some tags, across groups.
    struct Limitation {
        RECORD(Limitation)
        const std::vector<ItemData*>& GetItems() const;

        ExpressionSavedArgs MaxCount = "1";  // of L
        ItemTags TagMask = -1, TagMaskNegate = 0;
    };

    struct LimitationParsed {
        explicit LimitationParsed(const Limitation& owner);
        bool Covers(const ItemData* kind) const { return std::ranges::count(Items, kind) > 0; }

        const Limitation* Owner;
        std::span<ItemData* const> Items;
        double MaxCount;  // the draws that are left
    };

    struct ParsedList {
        // Counts a draw of one of its own entries, and removes whatever may not come again. Entries move then:
        // copy what you need of them first.
        void Use(const WeightedItem& drawn);

        std::vector<WeightedItem> List;
        double MaxWeight = 0;
        std::vector<LimitationParsed> Limitations;
    };

    // Without any, even an empty list, a formula's weights come from the cache of TaskData::CalculateWeight.
    using CustomArguments = std::optional<Expression::Args>;

    explicit WeightedList(bool checkItemLevels = true) : CheckItemLevels(checkItemLevels) {}

    // Leaves out what the local player can't produce.
    bool CheckItemLevels;
    std::vector<WeightedItems> SourceList;
    std::vector<Limitation> Limitations;

    // A formula that is none or empty leaves the groups' weights. That line is kept until the level changes.
    std::shared_ptr<const ParsedList> ParseListCached(const Expression* formula, CustomArguments custom = {});
    // A line of the caller's own, to use up.
    ParsedList ParseList(const Expression* formula, CustomArguments custom = {});
    double GetTotalWeight(const Expression* formula, CustomArguments custom = {});

    // By weight; none when there is nothing to draw. Nothing is used up.
    static const WeightedItem* FindRandom(const ParsedList& parsed);
    ItemData* FindRandom(const Expression* formula);
    // The first entry of that kind.
    static const WeightedItem* Find(const ParsedList& parsed, const ItemData* kind);
    std::optional<WeightedItem> Find(const ItemData* kind, const Expression* formula);

    // Of all groups, whatever their levels; repeats are kept.
    std::vector<ItemData*> GetItems() const;
    static bool CanBeProduced(const ItemData& kind);

    // Of all lists: another profile may have the same level, and yet produce other things.
    static void DropDefaultLists() { ++currentEdition; }

private:
    bool Admits(const ItemData& kind) const { return !CheckItemLevels || CanBeProduced(kind); }
    ParsedList Flatten(const Expression* formula, CustomArguments custom);

    static inline unsigned currentEdition = 0;
    unsigned editionParsed = 0;
    int levelParsed = -1;
    std::shared_ptr<const ParsedList> defaultList;
};
