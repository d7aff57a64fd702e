/*
 * Holds the game's authored data to its rules and proves that the rules themselves work. DataCheck
 * runs over the real files, where every logged error is a failure, and then over made-up faulty
 * ones, where each expected error has to turn up. Two further tests walk through the templates to
 * see that buttons respond and that the windows they open exist. Sample and its table serve the
 * made-up files under tables/samples.
 */
#include "core/data/Database.h"
#include "core/formulas/Expression.h"
#include "core/language/StringLocale.h"
#include "data/DataCheck.h"
#include "engine/object/Fields.h"
#include "engine/scene/Templates.h"
#include "engine/system/DataFiles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "support/GameTest.h"
#include "ui/buttons/EnhancedButton.h"
#include "ui/lists/TabItem.h"
#include "ui/windows/WindowBase.h"
#include "windows/buttons/ShowUIController.h"

using testing::Contains;
using testing::HasSubstr;

class SampleTable;
// Has one member for each kind of reference that the check follows: a formula, a text and a
// category. The table is declared beforehand because the base class names it.
class Sample : public DatabaseEntryOf<SampleTable, Sample> {
    OBJECT(Sample, DatabaseEntry)
public:
    // Read from the data, so that a single file can demand a text for its name, as i.json does
    // below.
    bool IsNameLocalized() const override { return named; }

private:
    bool named = false;
    Expression price;
    StringLocale title;
    DatabaseCategory kin;
};
FIELDS(Sample, named, price, title, kin)

class SampleTable : public DatabaseOf<SampleTable, Sample> {
    OBJECT(SampleTable, Database)
public:
    // The name is the folder below tables in which the entries lie.
    SampleTable() : DatabaseOf("samples") {}
};
FIELDS(SampleTable)

using AuthoredData = GameTest;

TEST_F(AuthoredData, HasNoFault) {
    DataCheck().Run();
    // Every fault becomes a failure of its own, so one run lists them all.
    for (const std::string& fault : TakeErrors()) ADD_FAILURE() << fault;
}

TEST_F(AuthoredData, EveryButtonAnswersAPress) {
    for (const std::string& file : DataFiles::List("templates")) {
        // Cuts off the 10 characters of "templates/" and the extension:
        // "templates/quests/Line.json" becomes "quests/Line", the name by which Templates::Find
        // knows it.
        const std::string_view name = std::string_view(file).substr(10, file.rfind('.') - 10);
        if (name == "quests/Line") continue;  // not every line has something to tell
        for (Button* button : Templates::Find(name)->GetComponentsBelow<Button>(true)) {
            const SceneObject& object = button->GetObject();
            const auto* face = object.GetComponent<Image>();
            if (face && face->GetColor().a == 0) continue;  // the ground around a sheet
            // A bare Button is not enough; one of these two components has to sit on the same
            // object.
            EXPECT_TRUE(object.GetComponent<EnhancedButton>() || object.GetComponent<TabItem>())
                << name << ": " << object.Name();
        }
    }
}

TEST_F(AuthoredData, EveryWindowThatAButtonOpensIsInTheInterface) {
    std::set<const TypeInfo*> windows;
    // The exact class of each window is collected, since the openers name their target by type.
    for (WindowBase* window : Templates::Find("Interface")->GetComponentsBelow<WindowBase>(true))
        windows.insert(&window->DynamicType());
    // The field is found by its name and the result used unchecked, so renaming Target means
    // changing this line too.
    const FieldInfo& target = *ShowUIController::StaticType().FindField("Target");
    for (const std::string& file : DataFiles::List("templates")) {
        const std::string_view name = std::string_view(file).substr(10, file.rfind('.') - 10);
        // An opener whose target resolves to no type is passed over here and not counted as a
        // fault.
        for (ShowUIController* opener : Templates::Find(name)->GetComponentsBelow<ShowUIController>(true))
            if (const TypeInfo* type = target.In<TypeSerialized>(*opener)->Type())
                EXPECT_TRUE(windows.contains(type))
                    << name << " opens " << type->name << ", which Interface.json lacks";
    }
}

TEST_F(AuthoredData, TheCheckFindsEachKindOfFault) {
    // A file to write, its content and a part of the error that it must cause.
    struct Fault {
        const char *path, *json, *error;
    };
    // The number after a file name is the line of the fault, 1 throughout because each text is a
    // single line. The formula with sqrt needs the delimiter j, since its )" would otherwise end
    // the raw string. Among the language files, "one" and "One" count as the same key, so their
    // differing texts clash, and a translation must use the same placeholders as its counterpart.
    const Fault faults[] = {
        {"templates/A.json", R"({ "parts": ["Nonsense"] })", "A.json:1: unknown class"},
        {"scenes/B.json", R"({ "children": [ { "use": "Nowhere" } ] })", "B.json:1: there is no template"},
        {"settings/ShortNumbers.json", R"({ "Maximum": 1 })", "has no member \"Maximum\""},
        {"settings/Nobody.json", "{}", "Nobody.json: no class"},
        {"clips/C.json", R"({ "colour": 1 })", "C.json:1"},
        {"clips/E.json", R"({ "events": [[0, "PlaySound", "hush"]] })", "E.json:1: there is no sound \"hush\""},
        {"templates/F.json", R"({ "parts": [{ "is": "GUIItem", "SoundOnAppear": "mum" }] })",
         "F.json:1: there is no sound"},
        {"tables/sounds/l.json", R"({ "id": 1, "SubItems": [{ "Clip": "unmade" }] })",
         "l.json:1: there is no AudioClip"},
        {"stray/D.json", "{}", "D.json: nothing is known"},
        {"tables/stray/e.json", "{}", "e.json: no table"},
        {"tables/samples/f.json", R"({ "id": 1, "price": "2 +" })", "f.json:1: the formula"},
        {"tables/samples/g.json", R"j({ "id": 2, "price": "sqrt(L)" })j", "g.json:1: unknown function \"sqrt\""},
        {"tables/samples/h.json", R"({ "id": 3, "title": "Untold" })", "h.json:1: the text \"Untold\" is missing"},
        {"tables/samples/i.json", R"({ "id": 4, "named": true })", "the text \"i\" is missing"},
        {"tables/samples/j.json", R"({ "id": 5, "kin": "unheard" })", "j.json:1: no table has the category"},
        {"tables/samples/k.json", R"({ "id": 6, "icon": "undrawn" })", "k.json:1: there is no picture"},
        {"tables/entities/ruin.json", R"({ "id": 7, "behaviour": "EntityRepairable" })", "\"ruin_info\" is missing"},
        {"languages/en/a.json", R"({ "one": "1", "two": "{0}" })", "\"one\" is missing in RU"},
        {"languages/en/b.json", R"({ "One": "uno" })", "\"One\" has another text"},
        {"languages/ru/a.json", R"({ "two": "{1}" })", "\"two\" has other placeholders"},
        {"languages/ru/b.json", R"({ "three": "3" })", "\"three\" is missing in EN"},
        {"languages/xx/a.json", "{}", "no language has this folder"},
    };
    // The real data is hidden, so that an expected error can only stem from the files written
    // next.
    HideData("");
    for (const Fault& fault : faults) Data(fault.path, fault.json);
    DataCheck().Run();
    std::vector<std::string> errors = TakeErrors();
    // Other errors may be present as well, since all faults are checked in one run and one of them
    // may cause several.
    for (const Fault& fault : faults) EXPECT_THAT(errors, Contains(HasSubstr(fault.error))) << fault.path;
}

TEST_F(AuthoredData, TheCheckFindsTheKeysThatCodeNames) {
    // "part_" is only the beginning of a key that is completed at run time, so it cannot be looked
    // up and is left out.
    EXPECT_THAT(DataCheck::KeysIn(R"(Language::Get("a", 1) + Language::Get("part_" + n) + CapitalLocalize("b"))"),
                testing::ElementsAre("a", "b"));
}

TEST_F(AuthoredData, TheCheckFindsAnIdUsedTwice) {
    HideData("");
    Data("tables/samples/a.json", R"({ "id": 1 })");
    Data("tables/samples/b.json", R"({ "id": 1 })");
    DataCheck().Run();
    // The file read second is the one blamed; a.json had the id first.
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("b.json: the id 1")));
}
