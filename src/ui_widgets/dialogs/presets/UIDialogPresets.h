#pragma once

#include "core/language/StringLocale.h"
#include "engine/scene/Component.h"
#include "ui/requests/DialogElements.h"

// The dialogs whose make-up designers choose. Each preset answers one request of the game from the time this wakes.
class UIDialogPresets : public Component {
    OBJECT(UIDialogPresets, Component)
public:
    class Preset : public Object {
        OBJECT(Preset, Object)
    public:
        virtual void Init() = 0;

    protected:
        using Elements = DialogElements::Elements;

        // Gives what is left of the heading for the item list to show.
        std::string AddHeading(Elements& elements, const std::string& heading) const;
        // One of that kind; nothing for none.
        void AddVideoOffer(Elements& elements, const Item& kind) const;
        // The button, and the character if there is one.
        void AddEnding(Elements& elements, Callback<> action, const Item& price = {}) const;

        StringLocale titleText = "naw_title";

    private:
        bool useLabel = false;  // the heading is a part of its own, not the item list's message
        bool useConfirmButton = false;
        StringLocale buttonDefaultText = "naw_button";
        bool useMob = false;
        StringLocale mobText = "naw_mob_text";
        std::string videoButtonActionID = "item";
    };

    void OnWake() override;

private:
    std::vector<Owned<Preset>> Presets;
};
