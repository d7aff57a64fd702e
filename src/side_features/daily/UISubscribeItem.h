#pragma once

#include "ui_widgets/tiles/ItemPrefab.h"

class BoosterBonus;

// One advantage of the club, whose description its info button shows.
class UISubscribeItem : public ItemPrefab {
    OBJECT(UISubscribeItem, ItemPrefab)
public:
    using ItemPrefab::Init;
    void Init(const BoosterBonus& bonus);

private:
    void ShowInfo();

    Ref<Button> infoButton;
    std::string description;
};
