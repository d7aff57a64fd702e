#pragma once

#include "engine/object/Object.h"
#include "engine/system/Json.h"

// Reads all authored data without waking any of it. Each fault is an error in the log, with its file and line.
class DataCheck : public Object {
public:
    void Run();
    // The text keys that a source file names; only those that stand in their call as one literal can be found.
    static std::vector<std::string> KeysIn(std::string_view code);

private:
    struct UsedKey {
        std::string key, place;
    };

    void ReadFile(const std::string& path);
    void ReadTables();
    void CheckFormula(const JsonValue& formula);
    void CheckCategories() const;
    void NoteNamesInCode();
    void NoteSoundEvents(const JsonValue& json);
    void CheckSounds() const;
    void CheckTexts();

    void NoteKey(const JsonValue& key) { usedKeys.push_back({std::string(key.AsText()), key.Place()}); }
    void NoteSound(const JsonValue& name) { usedSounds.push_back({std::string(name.AsText()), name.Place()}); }
    void NoteCategory(const JsonValue& name) { usedCategories.push_back(name); }

    std::vector<UsedKey> usedKeys, usedSounds;
    std::vector<JsonValue> usedCategories;
    std::set<std::string, std::less<>> tableFolders;
};
