/*
 * Reads everything under data/ through the game's own readers and reports what cannot be read,
 * found or matched. Run hooks the OnAuthored events first, so that the names they announce during
 * reading land in usedKeys, usedSounds and usedCategories; the JSON walk and the scan of the
 * source add more. The checks compare these notes with the tables, sounds and language files, so
 * each has to follow the steps that fill its notes.
 */
#include "data/DataCheck.h"

#include "camera/sound/Sound.h"
#include "core/data/DataManager.h"
#include "core/data/Database.h"
#include "core/formulas/Expression.h"
#include "core/formulas/FormulaParser.h"
#include "core/language/LanguageTable.h"
#include "core/language/StringLocale.h"
#include "core/text/StringUtils.h"
#include "economy/shop/ComponentShopData.h"
#include "engine/object/Assets.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scene/Templates.h"
#include "engine/system/DataFiles.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"
#include "entities/repair/EntityRepairable.h"
#include "state/entities/ComponentManager.h"
#include "state/entities/EntityDatabase.h"

namespace {

// The class of the assets in each further folder of data/. Without one, a file need only be JSON.
const NameMap<std::string_view> assetFolders{
    {"animators", "AnimatorController"},
    {"clips", "AnimationClip"},
    {"materials", "Material"},
    {"particles", "ParticleEffect"},
    {"styles", ""},
    {"timelines", "Timeline"},
    {"towns", ""},
};

void Report(std::string_view place, std::string_view what) { Log::Error(Format("{0}: {1}", place, what)); }

// Without a slash, find gives npos and the whole path comes back: "tables/quests/a.json" gives
// "tables", "a.json" gives itself. The result is a view into the argument, which must outlive it.
std::string_view FirstStep(std::string_view path) { return path.substr(0, path.find('/')); }

// All texts of a language, each with its place. Areas may repeat a key as long as they agree on its text.
using Texts = std::unordered_map<std::string, JsonValue>;

Texts ReadTexts(LanguageCode code) {
    Texts texts;
    for (const std::string& file : LanguageTable::FilesOf(code))
        for (const auto& [key, text] : DataFiles::Read(file).AsObject()) {
            // try_emplace leaves an existing entry alone, so first is the earliest text of the
            // key, or this same text if the key is new. "Ok" and "ok" count as one key; whoever
            // looks up in the result must lower the key too.
            const JsonValue& first = texts.try_emplace(StringUtils::ToLower(key), text).first->second;
            if (!text.IsText()) Report(text.Place(), "expected a text");
            else if (first.AsText() != text.AsText())
                Report(text.Place(), Format("\"{0}\" has another text at {1}", key, first.Place()));
        }
    return texts;
}

// The closing brace is not part of an entry: "{0} of {1}" gives "{0" and "{1". As a set, it
// ignores order and repetition, so a translation may move its placeholders about.
std::set<std::string_view> Placeholders(std::string_view text) {
    std::set<std::string_view> found;
    for (size_t open = 0; (open = text.find('{', open)) != text.npos; ++open)
        found.insert(text.substr(open, text.find('}', open) - open));
    return found;
}

}

void DataCheck::Run() {
    Expression::OnAuthored.Add<&DataCheck::CheckFormula>(this);
    StringLocale::OnAuthored.Add<&DataCheck::NoteKey>(this);
    DatabaseCategory::OnAuthored.Add<&DataCheck::NoteCategory>(this);
    SoundId::OnAuthored.Add<&DataCheck::NoteSound>(this);

    ReadTables();
    for (const std::string& path : DataFiles::List("")) Guarded(nullptr, [&] { ReadFile(path); });
    Guarded(nullptr, [&] { CheckCategories(); });
    // Code adds only keys and sounds, not categories, so it may follow CheckCategories but must
    // precede the two checks after it.
    NoteNamesInCode();
    Guarded(nullptr, [&] { CheckSounds(); });
    CheckTexts();
}

void DataCheck::ReadTables() {
    for (const TypeInfo* type : Types::DerivedFrom<Database>())
        Guarded(nullptr, [&] {
            // The folder is noted before the table is loaded, so a table that fails to load does
            // not also get its files reported as belonging to no table.
            tableFolders.insert(type->Create<Database>()->Folder());
            Database& table = Database::Of(*type);
            for (size_t i = 0; i < table.Count(); ++i)
                if (DatabaseEntry& entry = table.EntryAt(i); entry.IsNameLocalized())
                    usedKeys.push_back({entry.Name(), Format("data/tables/{0}", table.Folder())});
        });
    // These kinds need a second text besides their name: for "bakery" it is "bakery_info".
    for (const EntityData* kind : EntityDatabase::Instance())
        if (kind->BehavesAs<EntityRepairable>() || kind->GetData<ComponentShopData>())
            usedKeys.push_back({kind->Name() + "_info", "data/tables/entities"});
}

void DataCheck::ReadFile(const std::string& path) {
    // For "tables/quests/a.json" the folder is "tables" and the name ends up as "quests/a". A file
    // directly in data/ has a folder longer than its name, which is why the cut is limited to the
    // size of the name.
    std::string_view folder = FirstStep(path), name = std::string_view(path).substr(0, path.rfind('.'));
    name.remove_prefix(std::min(folder.size() + 1, name.size()));
    std::string place = "data/" + path;
    JsonValue json = DataFiles::Read(path);
    if (json.IsNull()) return;
    // Done before the folders are told apart, so that sound events are found in each of them.
    NoteSoundEvents(json);

    if (folder == "templates") {
        // Results are dropped here and in the branches below: the loading itself is the check.
        Templates::Find(name);
    } else if (folder == "scenes") {
        TemplateReader().Read(TemplateReader::CreateRoot(name), json);
    } else if (folder == "settings") {
        if (const TypeInfo* type = Types::Find(name)) DataManager::Get(*type);
        else Report(place, "no class has this name");
    } else if (folder == "components") {
        if (const TypeInfo* type = Types::Find(name)) ComponentManager::Instance().GetComponent(*type);
        else Report(place, "no class has this name");
    } else if (folder == "tables") {
        // The name is relative to data/tables by now, so its first step is the folder of the
        // table.
        if (!tableFolders.contains(FirstStep(name))) Report(place, "no table has this folder");
    } else if (folder == "languages") {
        // Being convertible is not enough: the code is turned back into lower-case text and must
        // equal the folder, so a folder with a capital letter is reported.
        auto code = FromText<LanguageCode>(FirstStep(name));
        if (!code || StringUtils::ToLower(ToText(*code)) != FirstStep(name))
            Report(place, "no language has this folder");
    } else if (auto assets = assetFolders.find(folder); assets == assetFolders.end()) {
        Report(place, "nothing is known to read this folder; if it is a new one, list it in tests/data/DataCheck.cpp");
    } else if (!assets->second.empty()) {
        Assets::Load(assets->second, folder, name);
    }
}

// The game drops the name of an unknown function, so that a typing error would pass for a bracket.
void DataCheck::CheckFormula(const JsonValue& formula) {
    try {
        // A syntax error arrives as FormulaError and is caught here, so it does not cut short the
        // reading that announced the formula.
        ParsedFormula parsed = FormulaParser::Parse(*formula.As<std::string>());
        for (const std::string& name : parsed.UnknownFunctions())
            Report(formula.Place(), Format("unknown function \"{0}\"", name));
    } catch (const FormulaError& error) {
        Report(formula.Place(), Format("the formula {0} does not parse: {1}", formula.ToJson(), error.what()));
    }
}

void DataCheck::CheckCategories() const {
    for (const JsonValue& name : usedCategories) {
        // The settings found serve as a yes or no; a single table that has the category is enough.
        auto hasIt = [&](Database* table) { return table->FindSettings(DatabaseCategory(name.AsText())); };
        if (std::ranges::none_of(Database::All(), hasIt))
            Report(name.Place(),
                   Format("no table has the category {0}: its folder needs a _folder.json", name.ToJson()));
    }
}

// Clips are written in place too, in any kind of file.
void DataCheck::NoteSoundEvents(const JsonValue& json) {
    // Every value is asked for both members and elements, which relies on AsObject and AsArray
    // being empty for values of another kind.
    for (const auto& [name, value] : json.AsObject()) NoteSoundEvents(value);
    JsonArray list = json.AsArray();
    for (const JsonValue& value : list) NoteSoundEvents(value);
    // The second element names the event and the third the sound: [0.5, "PlaySound", "bell"] notes
    // "bell". A third element that is no text is ignored.
    if (EqualIgnoringCase(list[1].AsText(), "PlaySound") && list[2].IsText()) NoteSound(list[2]);
}

void DataCheck::CheckSounds() const {
    for (const auto& [name, place] : usedSounds)
        if (!Sound::GetAudioItem(Trim(name))) Report(place, Format("there is no sound \"{0}\"", name));
}

static std::vector<std::string> FirstArguments(std::string_view code, std::initializer_list<std::string_view> calls) {
    std::vector<std::string> keys;
    for (std::string_view call : calls)
        for (size_t start = 0; (start = code.find(call, start)) != code.npos;) {
            // Each of the calls ends in the opening quote, so start now stands on the first
            // character of the literal. Moving it on also keeps the search from finding the same
            // call again.
            start += call.size();
            std::string_view rest = code.substr(start), key = rest.substr(0, rest.find('"'));
            rest.remove_prefix(key.size());
            // Only a literal that is the whole argument counts: Localize("title") gives "title",
            // while Localize("title_" + id) gives nothing, since a space follows its quote. A
            // literal that never closes leaves rest empty and is passed over too.
            if (rest.starts_with("\")") || rest.starts_with("\",")) keys.emplace_back(key);
        }
    return keys;
}

std::vector<std::string> DataCheck::KeysIn(std::string_view code) {
    return FirstArguments(code, {"Language::Get(\"", "Localize(\""});
}

void DataCheck::NoteNamesInCode() {
    for (const auto& file : std::filesystem::recursive_directory_iterator(Disk::GameFolder() / "src")) {
        if (!file.is_regular_file()) continue;
        // A file that can't be read counts as empty and adds no names.
        const std::string code = Disk::Read(file).value_or("");
        // The place is the bare file name, without a line.
        for (const std::string& key : KeysIn(code)) usedKeys.push_back({key, file.path().filename()});
        for (const std::string& name :
             FirstArguments(code, {"AudioController::Play(\"", "Sound::Play(\"", "Sound::Stop(\""}))
            usedSounds.push_back({name, file.path().filename()});
    }
}

// Against the first language: what is used is in it, and every other has just its keys and placeholders.
void DataCheck::CheckTexts() {
    const std::vector<LanguageCode> codes = Language::Available();
    if (codes.empty()) return Report("data/languages", "there is no language");
    auto reportMissing = [](std::string_view place, std::string_view key, LanguageCode code) {
        Report(place, Format("the text \"{0}\" is missing in {1}", key, code));
    };

    const Texts first = ReadTexts(codes[0]);
    // ReadTexts keeps its keys in lower case, so the case in which a key is used does not matter.
    for (const auto& [key, place] : usedKeys)
        if (!first.contains(StringUtils::ToLower(key))) reportMissing(place, key, codes[0]);

    for (LanguageCode code : std::span(codes).subspan(1)) {
        const Texts texts = ReadTexts(code);
        for (const auto& [key, text] : first)
            if (!texts.contains(key)) reportMissing(text.Place(), key, code);
        // The other direction: a key that only this language has is reported as missing in the
        // first one, which is the model for both keys and placeholders.
        for (const auto& [key, text] : texts) {
            auto model = first.find(key);
            if (model == first.end()) reportMissing(text.Place(), key, codes[0]);
            else if (Placeholders(text.AsText()) != Placeholders(model->second.AsText()))
                Report(text.Place(), Format("\"{0}\" has other placeholders at {1}", key, model->second.Place()));
        }
    }
}
