/*
 * Hands the service's news to the main thread and raises the event there. Events are captured by
 * reference and must outlive the call; texts are moved along, as the caller's may be gone.
 */
#include "services/offerwall/Offerwall.h"

#include "core/time/MainThread.h"

void Offerwall::Tell(const Event<>& event) {
    MainThread::Run(Callback<>([&event] { event(); }));
}

void Offerwall::Tell(const Event<const std::string&, int>& event, std::string currency, int amount) {
    MainThread::Run(Callback<>([&event, currency = std::move(currency), amount] { event(currency, amount); }));
}

void Offerwall::TellBalanceFailed(std::string message) {
    MainThread::Run(Callback<>([message = std::move(message)] { OnBalanceFailed(message); }));
}
