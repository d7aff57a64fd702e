#pragma once

#include "state/entities/EntityBase.h"
#include "state/items/Item.h"

class TaskData;

// A building with a wheel of fortune. It keeps the wheel's prizes for a day, and the one that was won until that is
// taken.
//
//     "behaviour": { "is": "EntityCasino", "price": "chip", "rewardGenerator": "wheel_prizes", "adsIcon": "video_offer" }
class EntityCasino : public EntityBase {
    OBJECT(EntityCasino, EntityBase)
public:
    // The player's; none when he has none.
    static EntityCasino* Of(const Player* player);

    // One for each sector.
    ItemList CurrentPrizes;
    // Won, and not yet taken.
    Item CurrentReward;

    int ChipId() const { return price.Id(); }
    Sprite* ChipIcon() const { return price.Icon(); }
    const Item& RollPrice() const { return price; }
    Sprite* AdsIcon() const;
    const std::string& AdTag() const { return adTag; }
    const std::string& AdTagDB() const { return adTagDB; }
    TaskData* RewardGenerator() const;

    // It needs no repair.
    bool IsUsable() const;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;

private:
    Item price;  // the chips for one spin
    Ref<Sprite> adsIcon;
    std::string adTag = "casino";      // a video for a spin
    std::string adTagDB = "casinoDB";  // a video that doubles a prize
    Ref<TaskData> rewardGenerator;     // what its orders ask for are the prizes
};
