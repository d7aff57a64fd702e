/*
 * Applies one of several looks to the objects that its entries refer to. Loading first turns the
 * typed lists of each look into SwitchData entries and, if the default state has none, derives it
 * from all looks. Each Refresh then applies the default state and the chosen look after it, so the
 * look has the last word. A mode given by name is resolved to an index and takes the same path as
 * one given by number.
 */
#include "presentation/switching/ModeSwitcher.h"

#include "engine/object/Fields.h"
#include "engine/system/Log.h"
#include "engine/ui/EventSystem.h"
#include "presentation/switching/SwitchColor.h"
#include "presentation/switching/SwitchLocale.h"
#include "presentation/switching/SwitchObjects.h"
#include "presentation/switching/SwitchSprite.h"

FIELDS(ModeSwitcher::LocaleSwap, Target, Text)
FIELDS(ModeSwitcher::SpriteSwap, Target, Sprite)
FIELDS(ModeSwitcher::ColorSwap, Target, Color)
FIELDS(ModeSwitcher::ObjectArray, ModeName, Data, Objects, Locale, Sprites, Colors)
FIELDS(ModeSwitcher, mode, ModeObjects, DefaultState)

// Data calls SetMode with an index or with a name, which METHODS can't say.
static bool CallSetMode(Object& target, std::span<const CallArgument> arguments, CallArgument*) {
    auto& switcher = static_cast<ModeSwitcher&>(target);
    if (arguments.size() != 1) return false;
    if (int index = 0; TakeArgument(arguments[0], index)) return switcher.SetMode(index), true;
    // Reached only if the argument can't be taken as an index. True means that the argument could
    // be read, not that such a mode exists, since the result of SetMode is dropped.
    if (std::string name; TakeArgument(arguments[0], name)) return switcher.SetMode(name), true;
    return false;
}
static const TypeRegistration methods{ModeSwitcher::StaticType(),
                                      {MethodInfo{"SetMode", 1, false, CallSetMode},
                                       METHOD_INFO(ModeSwitcher, Mode) METHOD_INFO(ModeSwitcher, Refresh)
                                           METHOD_INFO(ModeSwitcher, ResetMode)}};

template <class Kind> static Kind& AddEntry(SwitchData::List& list) {
    return static_cast<Kind&>(*list.emplace_back(Make<Kind>()));
}

void ModeSwitcher::ObjectArray::ApplyData(const Component& switcher, bool isSoft, bool isDefault) const {
    // Runs from the last entry to the first, so where two entries set the same thing, the one
    // earlier in the list wins. Null entries are skipped, and a soft pass applies just those that
    // ask to be updated always.
    for (size_t i = Data.size(); i-- > 0;)
        if (SwitchData* entry = Data[i]; entry && (!isSoft || entry->AlwaysUpdate())) entry->Apply(switcher, isDefault);
}

// Moves the typed lists into Data and tells whether that added anything. All objects share one
// entry, while each other swap gets its own: three objects, two locales and one color become four
// entries. The exchanges leave the old lists empty, so a second call adds nothing and returns
// false.
bool ModeSwitcher::ObjectArray::ValidateLegacy() {
    size_t before = Data.size();
    if (!Objects.empty()) AddEntry<SwitchObjects>(Data).Objects = std::exchange(Objects, {});
    for (const LocaleSwap& swap : std::exchange(Locale, {})) {
        auto& entry = AddEntry<SwitchLocale>(Data);
        entry.Text = swap.Target;
        entry.Tag = swap.Text;
    }
    for (const SpriteSwap& swap : std::exchange(Sprites, {})) {
        auto& entry = AddEntry<SwitchSprite>(Data);
        entry.Image = swap.Target;
        entry.Sprite = swap.Sprite;
    }
    for (const ColorSwap& swap : std::exchange(Colors, {})) {
        auto& entry = AddEntry<SwitchColor>(Data);
        entry.Graphic = swap.Target;
        entry.Color = swap.Color;
    }
    return Data.size() > before;
}

void ModeSwitcher::SetMode(int value) {
    // The mode is stored before Refresh reads it. Setting the same mode again makes the refresh a
    // soft one.
    const bool isSame = std::exchange(mode, value) == value;
    if (!isSame) EventSystem::Renew(GetObject());
    Refresh(isSame);
    // Also called for an unchanged mode and for an index without a look, for which Refresh merely
    // logs a warning.
    OnSetMode(value);
}

bool ModeSwitcher::SetMode(std::string_view modeName) {
    int index = ModeIndex(modeName);
    // An unknown name leaves the current mode as it is, and nothing is refreshed.
    if (index >= 0) SetMode(index);
    return index >= 0;
}

int ModeSwitcher::ModeIndex(std::string_view modeName) const {
    auto found = std::ranges::find(ModeObjects, modeName, &ObjectArray::ModeName);
    return found == ModeObjects.end() ? -1 : int(found - ModeObjects.begin());
}

void ModeSwitcher::Refresh(bool isSoft) {
    if (mode < 0 || mode >= Count()) return Log::Warning(Format("Mode {0} is not specified.", mode), this);
    const ObjectArray& chosen = ModeObjects[size_t(mode)];
    DefaultState.ApplyData(*this, isSoft, true);
    chosen.ApplyData(*this, isSoft, false);
}

void ModeSwitcher::OnLoaded() {
    DefaultState.ValidateLegacy();
    for (ObjectArray& look : ModeObjects) look.ValidateLegacy();
    // Has to follow both conversions: the test must count converted default entries, and the
    // generation reads only the looks' Data.
    if (DefaultState.Data.empty()) GenerateDefaultState();
}

void ModeSwitcher::GenerateDefaultState() {
    std::map<std::string_view, std::vector<const SwitchData*>> byKind;
    for (const ObjectArray& look : ModeObjects)
        for (const SwitchData* entry : look.Data)
            if (entry) byKind[entry->DynamicType().name].push_back(entry);
    // The first entry of a kind is asked once, with the entries of that kind from all looks: three
    // looks with one color entry each make one call with three entries. A kind gets into the map
    // only along with an entry, so front() is valid.
    for (const auto& [kind, entries] : byKind)
        std::ranges::move(entries.front()->GetDefaults(entries), std::back_inserter(DefaultState.Data));
}
