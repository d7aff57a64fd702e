#pragma once

#include "core/language/StringLocale.h"
#include "game_economy/board/OrdersView.h"

namespace Engine {
class Animator;
}
class DeliveryTransportViewController;
class EntityMultiDelivery;

// In the view of a delivery building that sends its orders one by one, as they are filled. A tap on it collects what
// the transport has brought.
class DeskOrderViewController : public OrdersView {
    OBJECT(DeskOrderViewController, OrdersView)
public:
    DeliveryTransportViewController* Vehicle() const { return vehicle; }

    void Init(EntityBase* entity, EntityData& kind) override;

protected:
    bool MayDriverStay() const override;

private:
    bool IsBroken() const;
    void Refresh();
    void OnBuildingChanged(EntityBase& changed);
    void OnRepaired(EntityBase& repaired);
    void OnDropped(EntityMultiDelivery& building, const SharedOrder&);
    void OnQuestComplete(EntityMultiDelivery& building, const SharedOrder&);
    void OnCollected(EntityMultiDelivery& building, const SharedOrder&);
    void PlayAdsEffect(EntityMultiDelivery& building);
    void OnReturn();

    void SendVehicle(int64_t seconds);
    void BoundTrip();
    void OnTap(bool isOwner);
    void Collect();

    std::vector<Ref<Animator>> animator;  // they play the video's bonus too
    std::string adsEffects;               // by this trigger
    Ref<DeliveryTransportViewController> vehicle;
    StringLocale shipBusyTextTag = "flyingship_busy";

    Ref<EntityMultiDelivery> owner;
};
