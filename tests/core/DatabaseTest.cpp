/*
 * Declares a small table of fruits, a settings asset and a table inside a component, and reads
 * them from JSON written by the tests. Folders under the table's name nest: an entry lies in one,
 * takes settings from those around it and belongs to the category of the nearest that has a
 * _folder.json. Tables are loaded through Instance, so a test that adds or breaks a file has to do
 * so before its first call. Duplicate ids and names throw there, while lesser faults are logged
 * and the rest still loads.
 */
#include "core/data/Database.h"
#include "core/data/CustomEnumDictionary.h"
#include "core/data/DataAssetInstance.h"
#include "core/data/MiniDatabase.h"
#include "core/data/TypeSerialized.h"
#include "engine/object/Fields.h"
#include "support/GameTest.h"

using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

class FruitSettings : public DatabaseSettings {
    OBJECT(FruitSettings, DatabaseSettings)
public:
    // These defaults hold wherever neither a folder nor the entry itself gives a value.
    int price = 1, weight = 1;
};
FIELDS(FruitSettings, price, weight)

class FruitTable;
class Fruit : public DatabaseEntryOf<FruitTable, Fruit, FruitSettings> {
    OBJECT(Fruit, DatabaseEntry)
public:
    Ref<Fruit> goesWith;
    // sugarOfBoth is not among the FIELDS below: it is worked out in OnLoaded and can't come from
    // a file.
    int sugar = 0, sugarOfBoth = 0;
    // Reads a field of the other fruit, so that one must have been filled before this is called,
    // whichever file comes first.
    void OnLoaded() override { sugarOfBoth = sugar + (goesWith ? goesWith->sugar : 0); }
};
FIELDS(Fruit, goesWith, sugar)

class FruitTable : public DatabaseOf<FruitTable, Fruit, FruitSettings> {
    OBJECT(FruitTable, Database)
public:
    FruitTable() : DatabaseOf("fruits") {}
    Ref<Fruit> favourite;
};
FIELDS(FruitTable, favourite)

struct Taste : CustomEnum<Taste, int> {
    using CustomEnum::CustomEnum;
};
// Defined at namespace scope, so that the name "Sour" is known before a test reads a Menu.
static const Taste sour = Taste::Define("Sour", 2);

class Menu : public DataAssetInstance<Menu> {
    OBJECT(Menu, Object)
public:
    int guests = 2, chairs = 4;
    std::vector<Ref<DatabaseEntry>> dishes;
    DatabaseCategory category;
    CustomEnumDictionary<Taste, Fruit> byTaste;
    TypeSerialized known, unknown;
};
FIELDS(Menu, guests, chairs, dishes, category, byTaste, known, unknown)

class Shelf : public MiniDatabase<MiniDatabaseSettings> {
    OBJECT(Shelf, Component)
};
FIELDS(Shelf, Rows)

class Tables : public GameTest {
protected:
    // The folder "green" has no _folder.json and thus no settings of its own, "rare" goes by the
    // name "Dear", yuzu overrides a price inline, and lime names itself.
    Tables() {
        Data("tables/fruits/_table.json", R"({ "favourite": "lime" })");
        Data("tables/fruits/_folder.json", R"({ "weight": 7 })");
        Data("tables/fruits/apple.json", R"({ "id": 30, "sugar": 10, "goesWith": "lemon" })");
        Data("tables/fruits/citrus/_folder.json", R"({ "price": 5 })");
        Data("tables/fruits/citrus/lemon.json", R"({ "id": 10, "sugar": 2 })");
        Data("tables/fruits/citrus/green/lime.json", R"({ "id": 20, "goesWith": "lime" })");
        Data("tables/fruits/citrus/rare/_folder.json", R"({ "Name": "Dear", "weight": 9 })");
        Data("tables/fruits/citrus/rare/yuzu.json", R"({ "id": 0, "Settings": { "price": 50 } })");
    }

    static std::vector<std::string> Names(const auto& entries) {
        std::vector<std::string> names;
        for (Fruit* entry : entries) names.push_back(entry->Name());
        return names;
    }
};

TEST_F(Tables, FindEntriesByIdAndNameAndWalkThemInTheOrderOfIds) {
    FruitTable& fruits = FruitTable::Instance();
    // Sorted by the ids 0, 10, 20 and 30, not by file or folder; 0 is an ordinary id.
    EXPECT_THAT(Names(fruits), ElementsAre("yuzu", "lemon", "lime", "apple"));
    EXPECT_EQ(fruits[10], fruits["lemon"]);
    EXPECT_EQ(fruits.MaxID(), 30);
    // A negative id, a gap between ids and an unknown name give an empty result instead of an
    // error.
    EXPECT_FALSE(fruits[-1] || fruits[11] || fruits["pear"]);
}

TEST_F(Tables, WhatAnEntryNamesIsCompleteWhenItIsLoaded) {
    FruitTable& fruits = FruitTable::Instance();
    // Apple's own 10 and the 2 of lemon; it would be 10 if lemon were still blank at that moment.
    EXPECT_EQ(fruits["apple"]->sugarOfBoth, 12);
    // Lime goes with itself, which loading must survive without going round in circles.
    EXPECT_EQ(fruits.favourite->goesWith, fruits["lime"]);
}

TEST_F(Tables, SettingsComeFromTheNearestFolderAndInheritFromThoseAroundIt) {
    FruitTable& fruits = FruitTable::Instance();
    auto values = [&](const char* name) {
        return std::pair(fruits[name]->Settings().price, fruits[name]->Settings().weight);
    };
    // Apple finds weight 7 in the top folder and no price, so the default 1 stays. Lime adds the 5
    // of "citrus", and yuzu puts its own 50 over the 9 of "rare".
    EXPECT_EQ(values("apple"), std::pair(1, 7));
    EXPECT_EQ(values("lime"), std::pair(5, 7));
    EXPECT_EQ(values("yuzu"), std::pair(50, 9));
    EXPECT_EQ(fruits.GetSettings("Dear")->price, 5);
    // Lime counts although it lies one folder deeper, but yuzu doesn't, as "rare" has settings of
    // its own.
    EXPECT_THAT(Names(fruits[*fruits.GetSettings("citrus")]), ElementsAre("lemon", "lime"));
}

TEST_F(Tables, CategoriesGoByNameAndValue) {
    FruitTable& fruits = FruitTable::Instance();
    EXPECT_THAT(fruits.Categories(), ElementsAre("fruits", "citrus", "Dear"));
    EXPECT_THAT(Names(fruits.GetByCategory({DatabaseCategory("citrus"), DatabaseCategory("Dear")})),
                ElementsAre("lemon", "lime", "yuzu"));
    EXPECT_EQ(fruits.GetCategoryName(fruits["yuzu"]->Category()), "Dear");
    // 0 stands for no category, so it must not be the value of a real one.
    EXPECT_EQ(fruits.GetCategoryName(0), "Unknown");
}

TEST_F(Tables, AnIdUsedTwiceThrows) {
    // Takes apple's id. The message offers 31, one above the highest in use.
    Data("tables/fruits/pear.json", R"({ "id": 30 })");
    // The function is passed without being called, since the matcher itself has to call it to
    // catch the exception.
    EXPECT_THAT(FruitTable::Instance,
                ThrowsMessage<std::exception>(ContainsRegex("pear.json: the id 30 .*; 31 is free")));
}

TEST_F(Tables, ANameUsedTwiceThrows) {
    // The id is free, so it is the name alone that clashes; names must be unique across the
    // folders of a table.
    Data("tables/fruits/lime.json", R"({ "id": 31 })");
    EXPECT_THAT(FruitTable::Instance, ThrowsMessage<std::exception>(HasSubstr("the name lime")));
}

TEST_F(Tables, FaultyFilesAreReportedAndTheRestLoads) {
    Data("tables/fruits/pear.json", R"({ "sugar": 3 })");
    Data("tables/fruits/wild/citrus/_folder.json", "{}");
    EXPECT_EQ(FruitTable::Instance().Count(), 4u);
    // The entry without an id is left out, and the second folder called "citrus" is reported. The
    // four sound fruits remain.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("pear.json:1"), HasSubstr("category \"citrus\"")));
}

TEST_F(GameTest, WithoutFilesATableIsEmptyAndSettingsAreNone) {
    // The highest id of an empty table is -1, because 0 could be an entry.
    EXPECT_EQ(FruitTable::Instance().MaxID(), -1);
    EXPECT_FALSE(Menu::Instance());
}

TEST_F(Tables, SettingsAssetsAreReadOverTheirDefaultsAndNameEntries) {
    // A dish may be written with its table or by its bare name, and a taste by its name or, like
    // 7, by a number that nobody has defined.
    Data("settings/Menu.json", R"({ "guests": 3, "dishes": ["fruits/lime", "yuzu"], "category": "citrus",
        "byTaste": { "Sour": "lemon", "7": "apple" }, "known": "Fruit", "unknown": "Vegetable" })");
    Menu& menu = *Menu::Instance();
    FruitTable& fruits = FruitTable::Instance();
    EXPECT_EQ(std::pair(menu.guests, menu.chairs), std::pair(3, 4));
    EXPECT_THAT(menu.dishes, ElementsAre(fruits["lime"], fruits["yuzu"]));
    EXPECT_EQ(menu.category, fruits["lime"]->Category());
    EXPECT_EQ(menu.byTaste.Get(sour), fruits["lemon"]);
    EXPECT_EQ(menu.byTaste.Get(Taste(7)), fruits["apple"]);
    EXPECT_FALSE(menu.byTaste.Get(Taste(1)));
    EXPECT_EQ(menu.known, Fruit::StaticType());
    // A type that isn't found leaves the field as it is by default and logs one error, without
    // spoiling the rest of the asset.
    EXPECT_EQ(menu.unknown, TypeSerialized());
    EXPECT_TRUE(TookOneError("Vegetable"));
}

TEST_F(GameTest, AMiniDatabaseFilesRowsByIndex) {
    Build(R"({ "shelf": { "Rows": [ { "Name": "a", "Index": 2 }, { "Name": "b", "Index": 2 }, { "Index": -1 } ] } })");
    auto& shelf = *Shelf::Instance();
    // Both rows claim index 2 and the later one wins; the row with -1 is not filed, and unused
    // indices give nothing.
    EXPECT_EQ(shelf[2]->Name, "b");
    EXPECT_FALSE(shelf[0] || shelf[-1]);
}
