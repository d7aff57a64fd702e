#pragma once

#include "core/platform/PlatformType.h"
#include "services/store/AppStore.h"
#include "services/store/IAPWrapper.h"

// Sells the bank's catalogue through an app store.
class IAPEngineWrapper : public IAPWrapper, public AppStore::Listener {
    OBJECT(IAPEngineWrapper, IAPWrapper)
public:
    // Before the store has first answered, the latest request waits for it.
    void Buy(std::string_view sku) override;
    void ReInitWrapper(Callback<> onLoaded) override;
    void Initialize();

    // A build's platform is that of the store which it is made for.
    static void ModifyPlatform(PlatformType& platform);
    static PlatformType ConvertPlatform(TargetStore target);

    void OnStart() override;
    void OnApplicationPause(bool paused) override;

private:
    void OnInitialized(std::vector<AppStore::Product> answered) override;
    void OnInitializeFailed(AppStore::Failure reason) override;
    void OnPaid(const AppStore::Purchase& purchase) override;
    void OnPurchaseDeferred(const AppStore::Product&) override {}
    void CallWhoAskedForInit();

    Owned<AppStore> store;

    std::optional<std::vector<AppStore::Product>> products;  // as last answered
    std::string buyItem;
    std::vector<Callback<>> askedForInit;
};
