#pragma once

#include "engine/object/Event.h"

// The port to the service whose offers earn the player gems. It counts them in a currency of its own, which the game
// spends there as it grants them here. What it has to tell may come on any thread; listeners hear it on the main one.
class Offerwall {
public:
    // Whoever implements the port puts itself here.
    static inline Ref<Offerwall> Current;

    static inline Event<> OnConnected, OnConnectFailed;
    // The currency's name, and how much of it there is, or came in.
    static inline Event<const std::string&, int> OnBalance, OnEarned;
    static inline Event<const std::string&> OnBalanceFailed;

    virtual bool NeedsKey() const = 0;
    // The key is a secret. Also after a loss of the connection.
    virtual void Connect(const std::string& key) = 0;
    virtual void RequestBalance() = 0;
    virtual void Spend(int amount) = 0;
    virtual void SetUserLevel(int level) = 0;

    // A placement is known by its name. Its content loads for a while, and is used up by being shown.
    virtual void RequestContent(const std::string& placement) = 0;
    virtual bool IsContentReady(const std::string& placement) const = 0;
    virtual void ShowContent(const std::string& placement) = 0;

protected:
    ~Offerwall() = default;

    // From any thread.
    static void Tell(const Event<>& event);
    static void Tell(const Event<const std::string&, int>& event, std::string currency, int amount);
    static void TellBalanceFailed(std::string message);
};
