#pragma once

#include "core/language/StringLocale.h"
#include "presentation/switching/SwitchData.h"

namespace Engine {
class Sprite;
class Text;
}

// Changes an object's look in one call: first the default state, then what the mode has different. The authored look
// stands until a mode is set, and counts as that of "mode", which is 0 unless data says -1.
//
//   "modeSwitcher": { "mode": -1, "ModeObjects": [
//       { "ModeName": "Open",   "Objects": ["#price"] },
//       { "ModeName": "Locked", "Objects": ["#lock"], "Colors": [{ "Target": "#icon", "Color": "#999999" }],
//         "Data": [{ "is": "SwitchTweener", "tweener": "#lock" }] } ] }
//
// Where data gives no DefaultState, it is made: it hides the objects of all modes, and gives colours and pictures back
// as they are authored.
class ModeSwitcher : public Component {
    OBJECT(ModeSwitcher, Component)
public:
    struct LocaleSwap {
        RECORD(LocaleSwap)
        Ref<Engine::Text> Target;
        StringLocale Text;
    };
    struct SpriteSwap {
        RECORD(SpriteSwap)
        Ref<Object> Target;
        Ref<Engine::Sprite> Sprite;
    };
    struct ColorSwap {
        RECORD(ColorSwap)
        Ref<Object> Target;
        Engine::Color Color;
    };

    struct ObjectArray {
        RECORD(ObjectArray)
        std::string ModeName;
        SwitchData::List Data;
        // Short for entries of Data, which they become when loaded.
        std::vector<Ref<SceneObject>> Objects;
        std::vector<LocaleSwap> Locale;
        std::vector<SpriteSwap> Sprites;
        std::vector<ColorSwap> Colors;

        // From the last entry to the first, so the first wins.
        void ApplyData(const Component& switcher, bool isSoft = false, bool isDefault = false) const;
        // True when Data has grown.
        bool ValidateLegacy();
    };

    // Also for a mode that isn't there.
    Event<int> OnSetMode;

    int Mode() const { return mode; }
    // Setting the same mode again renews only texts, animator values and soft events.
    void SetMode(int value);
    template <class Enum>
    requires std::is_enum_v<Enum>
    void SetMode(Enum value) { SetMode(int(value)); }
    // False, and nothing changes, when no mode has the name.
    bool SetMode(std::string_view modeName);
    // -1 when there is none.
    int ModeIndex(std::string_view modeName) const;
    int Count() const { return int(ModeObjects.size()); }

    void Refresh(bool isSoft = false);
    // Whichever mode is set next is applied in full.
    void ResetMode() { mode = -1; }

    void OnLoaded() override;

private:
    void GenerateDefaultState();

    int mode = 0;
    std::vector<ObjectArray> ModeObjects;
    ObjectArray DefaultState;
};
