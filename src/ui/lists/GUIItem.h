#pragma once

#include "core/data/SoundId.h"
#include "engine/scene/Component.h"
#include "ui/fonts/FontColorSettings.h"

namespace Engine {
class Text;
}

// An entry of a GUIList. A derived class has Init overloads of its own, which call this one; it writes
// `using GUIItem::Init;` to keep it in sight.
class GUIItem : public Component {
    OBJECT(GUIItem, Component)
public:
    // What the list was last asked for when it gave this entry.
    int index = 0;
    SoundId SoundOnAppear;

    // The sound plays once for each showing, however often the entry is refreshed.
    virtual void Init();
    virtual void Deinit() { initialized = false; }
    bool IsInitialized() const { return initialized; }
    void SetInitialized(bool value) { initialized = value; }

    // Colours a caption, and its outline and shadow to match.
    static void ExtendedChangeColor(Color color, Text* text);

    static Color GoodColor() { return FontColorSettings::GoodColor(); }
    static Color GoodOutlineColor() { return FontColorSettings::GoodOutlineColor(); }
    static Color BadColor() { return FontColorSettings::BadColor(); }
    static Color BadOutlineColor() { return FontColorSettings::BadOutlineColor(); }
    static Color StandartColor() { return FontColorSettings::StandartColor(); }
    static Color StandartOutlineColor() { return FontColorSettings::StandartOutlineColor(); }
    static Color WarningColor() { return FontColorSettings::WarningColor(); }

protected:
    void PlayAppearSound() const;

private:
    bool initialized = false;
};
