#pragma once

#include "core/data/SoundId.h"
#include "services/offerwall/Offerwall.h"
#include "ui/windows/StandInSheet.h"

namespace Engine {
class Sprite;
}
class GUIList;

// The offerwall of a desktop: a sheet of placeholder offers, each of which credits its gems once. What was done, and
// what the game hasn't spent yet, it keeps in a file of the save folder.
class StandInOfferwall : public StandInSheet, public Offerwall {
    OBJECT(StandInOfferwall, StandInSheet)
public:
    static constexpr std::string_view FileName = "test-offers.json";

    struct Offer {
        RECORD(Offer)
        std::string name;  // its text's key, and its name in the file
        Ref<Sprite> icon;
        int gems = 0;
    };

    void OnWake() override;

    void Close() override;

    bool NeedsKey() const override { return false; }
    void Connect(const std::string& key) override;
    void RequestBalance() override;
    void Spend(int amount) override;
    void SetUserLevel(int) override {}
    void RequestContent(const std::string& placement) override;
    bool IsContentReady(const std::string& placement) const override { return loaded.contains(placement); }
    void ShowContent(const std::string& placement) override;

private:
    void List();
    void Do(const Offer& offer);

    Ref<SceneObject> body;
    Ref<GUIList> list;
    SoundId openSound, closeSound, doneSound;
    std::vector<Offer> offers;

    std::set<std::string> loaded;  // the placements that have content
};
