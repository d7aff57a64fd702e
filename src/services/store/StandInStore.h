#pragma once

#include "services/store/AppStore.h"

// The store of a desktop. It sells everything at the catalogue's price in dollars, asks on StandInStoreSheet, and
// charges nothing. What is unconfirmed it keeps in a file of the save folder.
class StandInStore : public AppStore {
    OBJECT(StandInStore, AppStore)
public:
    static constexpr std::string_view FileName = "test-store.json";

    void Initialize(std::vector<Listing> listings, Ref<Listener> newListener) override;
    void Buy(const Product& product) override;
    void Confirm(const Purchase& purchase) override;

private:
    void Answer(const std::vector<Listing>& listings);
    void Pay(const std::string& productId);

    Ref<Listener> listener;
};
