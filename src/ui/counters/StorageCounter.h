/*
 * Plugs one storage, looked up by name, into the hooks of PlayerCounter: which item ids matter,
 * the total to show and the bar's maximum.
 */
#pragma once

#include "ui/counters/PlayerCounter.h"

// Counts what a storage holds, of its capacity.
class StorageCounter : public PlayerCounter {
    OBJECT(StorageCounter, PlayerCounter)
public:
    const std::string& StorageName() const { return storage; }

    void OnWake() override;

protected:
    bool Counts(const PlayerItems& items, int id) const override;
    double Total(const PlayerItems& items) const override;
    std::optional<int> Limit(const PlayerItems& items) const override;

private:
    std::string storage;
};
