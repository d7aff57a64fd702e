/*
 * A player section for tests: it announces both steps of loading through OnStep and answers item
 * requests from its wanted stack.
 */
#pragma once

#include "state/items/PlayerItems.h"

// A saved section that does what a test tells it.
class Notebook : public PlayerStored<Notebook>, public PlayerItems::IItemRequester {
    OBJECT(Notebook, PlayerStoredBase)
public:
    std::string_view GetNameShort() const override { return "nb"; }
    std::string_view GetNameFull() const override { return "Notebook"; }
    JsonObject Serialize() override;
    void BeforeDeserialize(const JsonObject&) override { OnStep(*this); }
    void Deserialize(const JsonObject& json) override;
    // The count is cut to a whole number, so 4.7 would be requested as 4.
    int GetItemRequested(int id) const override { return id == wanted.Id() ? int(wanted.Count()) : 0; }

    // Static, so a handler can be added before any section exists.
    static inline Event<Notebook&> OnStep;
    std::string text;
    Item wanted;
    bool fails = false, sawDateChange = false;
};
