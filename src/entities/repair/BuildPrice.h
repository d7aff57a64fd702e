#pragma once

#include "core/language/StringLocale.h"
#include "quests/lines/UnlockConditionQuests.h"
#include "state/items/Item.h"

// The terms of one repair by ComponentRepairable. Without any price it is an automatic unlock, which needs no tap.
class BuildPrice : public Object {
    OBJECT(BuildPrice, Object)
public:
    int maxCount = 10;  // it applies while fewer of the kind are repaired or begun; negative for no limit
    Owned<UnlockConditionQuests> repairedRequired = Make<UnlockConditionQuests>();
    ItemList StartPrice, FinalizePrice;
    int time = 0;      // in seconds
    ItemList Rewards;  // never paid

    // Of both dialogs.
    StringLocale dialogTitleTag = "repair";
    bool useDialogMob = false;
    StringLocale mobTag = "repair_text";
    int mobID = -1;  // of an entity kind; the usual character unless one is named
    std::string startAnimation = "hi";

    bool AppliesAt(int repairedCount) const { return maxCount < 0 || repairedCount < maxCount; }
    bool IsFree() const { return StartPrice.empty() && FinalizePrice.empty(); }
};
