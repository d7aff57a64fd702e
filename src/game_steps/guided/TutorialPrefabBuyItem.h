#pragma once

#include "camera/InputRestrictions.h"
#include "core/language/StringLocale.h"
#include "quests/steps/TutorialPrefab.h"
#include "ui_widgets/guide/UITutorialInterface.h"

class ComponentShopData;
class EntityBuilder;
class EntityData;
class ShopGuide;

// Leads the player through the shop to a kind, and to the place where it should stand.
class TutorialPrefabBuyItem : public TutorialPrefab {
    OBJECT(TutorialPrefabBuyItem, TutorialPrefab)
public:
    static constexpr std::string_view Name = "Entities/BuyEntity";

    enum class OpenType : uint8_t { Off, CategorySelect, OpenShop };

    // With the step's InstanceName: he has tried to put it where it can't stand.
    static inline Event<const std::string&> TutorialPurchaseActionFail;

    Ref<EntityData> Entity;
    bool AutoTarget = true;  // what was bought becomes the only target
    int DesiredCount = -1;   // to own; from 0 down, that many more than at the beginning
    bool QuitIsUnbuyable = false;
    // Always author the place: what is put near it goes there, also when it isn't shown.
    bool UsePreferedPosition = false;
    Vector3 PreferedPosition{};
    Ref<SceneObject> preferedPositionTrans;  // marks the place; destroyed at the end
    StringLocale TextClickShop, TextSelectCategory, TextSelectSubcategory, TextBuyObject, TextConfirmBought;
    Ref<EntityData> SpeakerObject;
    bool UnblockOpenPart = false;  // he may touch anything while the shop's button is pointed at
    bool AutoCloseShop = true;
    OpenType AutoOpen = OpenType::Off;

    std::string Autoname() const override;

protected:
    void OnBegin() override;
    void OnEnd() override;
    StateRes OnStageChangedLast() override;

private:
    enum class State : uint8_t { WaitForAvailable, Shopping, Placing, End };

    bool CanBuy() const;
    bool IsOnSale() const;
    void Subscribe();

    void UpdateStage();
    void ShowShopping();
    void PointAt(SceneObject& button, InputRestrictions::Restrictions lifted = InputRestrictions::Restrictions::None);
    void PointAtRow();
    void ShowPlacing();
    EntityBase* ParentOwned() const;
    void ShowMessage(const StringLocale& text, UITutorialInterface::TutorialPosition position);

    void ShowPosition(bool visible);
    void UpdatePreferedPosition(const EntityBuilder* site);
    void MoveToPreferedPosition(EntityBase& entity) const;

    void OnShopOpen();
    bool MayTakeOut(EntityData& kind);
    void CheckAvailable(int, double);
    void OnPlaced(EntityBuilder& site);
    void OnSiteGone(bool isClearing);
    void KeepSiteInSight();
    void OnBought(EntityBuilder& site, bool confirmed);
    void OnBuilt(EntityBase& entity, bool success);
    void Finisher(EntityBase& entity, bool success);
    void OnMissplaced(bool& allowed, bool failedToAccept);
    void NotAllowed(bool& allowed, bool failedToAccept);

    State state = State::WaitForAvailable;
    Owned<ShopGuide> guide;
    Ref<EntityBuilder> builder;
    int desiredCountTemp = 0;
    Ref<ComponentShopData> entityShopData;
};
ENUM(TutorialPrefabBuyItem::OpenType, Off, CategorySelect, OpenShop)
