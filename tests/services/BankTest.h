#pragma once

#include "core/platform/CurrentBundle.h"
#include "services/bank/BankBundles.h"
#include "services/bank/PlayerValue.h"
#include "support/PlayerTest.h"

// A player and a catalogue of the test's own.
class BankTest : public PlayerTest {
protected:
    // Before the start. It brings ten gems unless the members say otherwise.
    void Good(std::string_view tag, double price, std::string_view members = tenGems) {
        catalogue += Format(R"({ "Tag": "{0}", "price": {1}, {2} },)", tag, price, members);
    }
    std::string Scene(std::string_view more) const {
        return Format(R"({ "bankBundles": { "savedList": [ {0} ] } }, {1})", catalogue, more);
    }
    void Start(std::string_view moreInScene = "") { StartPlayer(Scene(moreInScene)); }

    // One that is complete only when the test says so.
    static void AuthorQuest() {
        Data("tables/quests/far.json", R"({ "id": 1, "Level": 99, "stages": [ {} ] })");
        Data("templates/sections/QuestManager.json",
             R"({ "questManager": { "QuestGroups": [ { "Key": "k", "quests": ["far"] } ] } })");
    }

    static std::string Sku(std::string_view tag) { return Format("{0}.{1}", tag, CurrentBundle::Identifier()); }
    static VirtualGood& The(std::string_view tag) { return *BankBundles::getByTag(tag); }
    static PlayerValue& Value() { return *PlayerValue::Current(); }
    static void Register(std::string_view tag, float price = 1, std::string currency = "EUR") {
        PurchaseData record;
        record.addParams("secret", "t", Sku(tag), currency, price);
        Value().RegisterPurchase(record);
    }

    static inline std::vector<std::string> heard;
    static std::vector<std::string> Heard() { return std::exchange(heard, {}); }

private:
    static constexpr std::string_view tenGems = R"("BundleContent": [ { "Item": { "item": "gems", "count": 10 } } ])";
    std::string catalogue;
};
