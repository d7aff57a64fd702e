#pragma once

#include "services/store/IAPWrapper.h"

// Payments through the social network. It starts none itself, and only takes the results of the network's dialog.
class IAPFBWrapper : public IAPWrapper {
    OBJECT(IAPFBWrapper, IAPWrapper)
public:
    struct Result {
        std::string error;
        JsonObject dictionary = nullptr;
    };

    // The port to the network.
    class Network : public Object {
    public:
        virtual std::string AccessToken() const = 0;
        // The path holds secrets, and is never logged.
        virtual void Post(const std::string& path) = 0;
    };
    void SetNetwork(Network* value) { network = value; }

    void Buy(std::string_view) override {}
    void ReInitWrapper(Callback<>) override {}
    void HandleResult(const Result* result);

private:
    // So that the product can be bought again.
    void Consume(const std::string& purchaseToken);

    Ref<Network> network;
};
