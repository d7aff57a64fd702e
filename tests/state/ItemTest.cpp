/*
 * Checks item stacks, their tags, descriptions and upgradeable values, from JSON to the answers
 * they give. Present is a stack that carries extra data, the Wrapping, and Stall is a component
 * holding one field of each type under test, so that Build can fill them from authored text. Tests
 * that need tags swap the item table for a small one of three kinds before looking anything up.
 */
#include "core/language/Language.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "state/items/ExtendedItem.h"
#include "state/items/ItemDatabase.h"
#include "state/items/ItemDescription.h"
#include "state/items/ValuesByTag.h"
#include "support/PlayerTest.h"

using testing::ElementsAre;

struct Wrapping {
    RECORD(Wrapping)
    void Serialize(JsonObject& json) const { json.Set("r", ribbons); }
    void Deserialize(const JsonObject& json) { ribbons = json.Get("r", 0); }
    int ribbons = 0;
};
// Lets authored data set the ribbons by name, apart from the short key used in saves.
FIELDS(Wrapping, ribbons)

class Present : public ExtendedItem<Present, Wrapping> {
public:
    using ExtendedItem::ExtendedItem;
};

class Stall : public Component {
    OBJECT(Stall, Component)
public:
    Item price;
    Present present;
    RangeByTag amounts;
    UpgradeableValue seats;
};
FIELDS(Stall, price, present, amounts, seats)

namespace {

class ItemKinds : public PlayerTest {
protected:
    // In place of the village's table, with its tags.
    void TaggedKinds() {
        HideData("tables/items");
        // "Sour" is left out on purpose of the tests, which use it as an unknown tag.
        Data("tables/items/_table.json", R"({ "Tags": ["Seed", "Sweet", "Rare"] })");
        ItemKind("oats", "crops", R"("TagMask": "Seed")");
        ItemKind("cane", "crops", R"("TagMask": "Seed|Sweet")");
        ItemKind("candy", "goods", R"("TagMask": "Sweet", "icon": "gems")");
    }
    static ItemData* Kind(std::string_view name) { return ItemDatabase::Instance()[name]; }
};

// Added after ParentOfCane, to show that a later handler's null does not wipe out an earlier
// answer.
const DatabaseEntry* NoParent(int) { return nullptr; }
const DatabaseEntry* ParentOfCane(int id) {
    auto& kinds = ItemDatabase::Instance();
    return id == kinds["cane"]->id ? kinds["candy"] : nullptr;
}

}

TEST_F(ItemKinds, StacksReadTheirPresentAndOlderForms) {
    struct Case {
        const char* json;
        int id;
        double count;
    };
    // The kind is read from "n", and from "i" when "n" is missing or negative. A missing or
    // infinite count becomes 0, and no kind at all gives -1.
    for (auto [json, id, count] : {Case{R"({"n":4,"c":2.5,"i":9})", 4, 2.5},
                                   {R"({"i":9,"c":3})", 9, 3},
                                   {R"({"n":-1,"i":9})", 9, 0},
                                   {R"({"n":0,"c":"inf"})", 0, 0},
                                   {"{}", -1, 0}}) {
        Item item(JsonObject::FromJson(json));
        EXPECT_EQ(std::pair(item.Id(), item.Count()), std::pair(id, count)) << json;
    }
}

TEST_F(ItemKinds, AnExtendedStackStaysWholeAsAPlainOne) {
    Present present(5, 2);
    present->ribbons = 3;
    // Plain refers to the same stack as present, so changes on either side show on both; the clone
    // keeps the 2 and 3 it was taken with.
    Item plain = present, clone = plain.Clone();
    plain.SetCount(7);
    present->ribbons = 4;

    EXPECT_EQ(present.Count(), 7);
    EXPECT_EQ(clone.Serialize().ToJson(), R"({"n":5,"c":2.0,"r":3})");
    EXPECT_EQ(Present(plain.Serialize())->ribbons, 4);
    EXPECT_TRUE(Present::As(plain).IsSameStack(present));
    // As finds the extended stack behind a plain item and is empty for an ordinary one, where
    // CopyOf makes a new stack with no ribbons.
    EXPECT_FALSE(Present::As(Item(5, 2)));
    EXPECT_EQ(Present::CopyOf(Item(5, 2))->ribbons, 0);
    EXPECT_EQ(Present::CopyOf(plain)->ribbons, 4);
    // Stacks are equal by kind, whatever their counts. Null is a missing stack, not one of kind
    // -1.
    EXPECT_TRUE(plain == Item(5, 0) && plain != Item(6, 7) && Item(-1, 0) != nullptr && Item() == nullptr);
}

TEST_F(ItemKinds, EveryCopyOfATemplateHasStacksOfItsOwn) {
    auto& stall = Build<Stall>(R"({ "parts": [ { "is": "Stall", "price": { "item": "coins", "count": 9 },
        "present": { "item": "gems", "ribbons": 2 } } ] })");
    // The copy is made before the template is emptied, so its 9 and 2 prove that nothing is
    // shared.
    Stall& copy = Instantiate(stall);
    stall.price.SetCount(0);
    stall.present->ribbons = 0;
    EXPECT_EQ(copy.price.Data(), Item::Coin());
    EXPECT_EQ(copy.price.Count(), 9);
    EXPECT_EQ(copy.present.Id(), Item::GemID());
    EXPECT_EQ(copy.present->ribbons, 2);

    Build(R"({ "parts": [ { "is": "Stall", "price": { "item": "coins", "cuont": 9 } } ] })");
    EXPECT_TRUE(TookOneError("cuont"));
}

TEST_F(ItemKinds, TagsChooseKindsAndValues) {
    TaggedKinds();
    auto& table = ItemDatabase::Instance();
    ItemTags seed = table.MaskOf("Seed"), sweet = table.MaskOf("Sweet");
    EXPECT_THAT(table.GetByTag(seed), ElementsAre(Kind("oats"), Kind("cane")));
    // A mask of two tags asks for both, which leaves the cane. The second argument in the next
    // check shuts kinds out.
    EXPECT_THAT(table.GetByTag(seed | sweet), ElementsAre(Kind("cane")));
    EXPECT_THAT(table.GetByTag(sweet, seed), ElementsAre(Kind("candy")));
    // An empty mask finds nothing rather than everything.
    EXPECT_TRUE(table.GetByTag(0).empty() && table.GetByTag(-1).empty());
    EXPECT_TRUE(Kind("cane")->GotTag("Sweet") && !Kind("oats")->GotTag("Sweet") && !Kind("oats")->GotTag("Sour"));

    // The first entry that fits wins: oats take 1, while cane is shut out by "Sweet" and takes 3
    // from the second. The unknown "Sour" is reported and the "Seed" beside it still counts.
    auto& stall = Build<Stall>(R"({ "parts": [ { "is": "Stall", "amounts": [
        { "TagMask": "Seed", "TagMaskNegate": "Sweet", "value": [1, 2] }, { "TagMask": "Seed|Sour", "value": [3, 4] } ] } ] })");
    EXPECT_TRUE(TookOneError("no item tag \"Sour\""));
    // Candy and the unknown kind match no entry and get the fallback of 9.
    for (auto [kind, left] : {std::pair{"oats", 1}, {"cane", 3}, {"candy", 9}, {"none", 9}})
        EXPECT_EQ(stall.amounts.GetByItem(Kind(kind), {9, 9}).Left, left) << kind;
}

TEST_F(ItemKinds, ADescriptionNamesWhereTheKindComesFrom) {
    TaggedKinds();
    Data("languages/en/test.json", R"({ "oats": "Oats", "cane": "Cane", "candy": "Candy", "from": "{0} from {1}" })");
    Data("settings/ItemDescription.json",
         R"({ "Descriptions": [ { "TagMask": "Seed", "text": "from", "icon": "coins" } ] })");
    StartEngine();
    ItemDescription::GetParentEntry.Clear();
    ItemDescription::GetParentEntry.Add<&ParentOfCane>();
    ItemDescription::GetParentEntry.Add<&NoParent>();

    // With a parent the text names it and the icon is the parent's; the oats, having none, use the
    // description's icon.
    auto [text, icon] = ExItemDescription::GetDecription(Kind("cane"));
    EXPECT_EQ(text, "Cane from Candy");
    EXPECT_EQ(icon, Sprite::Find("gems"));
    EXPECT_EQ(ExItemDescription::GetDecription(Kind("oats")).icon, Sprite::Find("coins"));
    EXPECT_EQ(ExItemDescription::GetDecription(Kind("candy")).text, "");
}

TEST_F(ItemKinds, AValueRisesOnlyWhenItsPriceIsPaid) {
    StartPlayer().SetLevel(3);
    // The value is 2 + 0 = 2 at level 0 and 2 + 1 = 3 at level 1. At player level 3 the coins come
    // to 4.5, charged as 4, and the gems to 0 at level 0.
    UpgradeableValue& seats =
        Build<Stall>(R"({ "parts": [ { "is": "Stall", "seats": { "formula": "2 + LVL ^ 2", "maxLevel": 1,
        "price": [ { "item": "coins", "count": "L * 1.5" }, { "item": "gems", "count": "LVL" } ] } } ] })")
            .seats;
    int upgrades = 0, refusals = 0;
    auto tryUpgrade = [&] {
        seats.TryUpgrade(nullptr, {&seats, [&] { ++upgrades; }}, {&seats, [&] { ++refusals; }}, true);
    };

    Give("coins", 3);
    tryUpgrade();
    EXPECT_EQ(seats.Value(), 2);
    Give("coins", 7);
    tryUpgrade();
    EXPECT_EQ(seats.Value(), 3);
    // Refused although 6 coins are left, because the last level is reached.
    tryUpgrade();
    EXPECT_EQ(Count("coins"), 6);
    EXPECT_EQ(std::pair(upgrades, refusals), std::pair(1, 2));

    // A negative saved level is raised to 0, but one above maxLevel is kept as it is.
    for (auto [saved, level] : {std::pair{-2, 0}, {5, 5}}) {
        seats.Deserialize({{"l", saved}});
        EXPECT_EQ(seats.Serialize().Get("l", -1), level);
    }
}
