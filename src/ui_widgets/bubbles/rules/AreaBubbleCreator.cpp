/*
 * Follows the areas' timers: a clock is put up when one begins and an icon when it ends, both in a
 * group of the same name. Unlocking an area hides its bubbles, and so does the start of a load,
 * for all areas of the manager.
 */
#include "ui_widgets/bubbles/rules/AreaBubbleCreator.h"

#include "camera/bubbles/BubbleNode.h"
#include "camera/bubbles/ExBubbleIcon.h"
#include "core/Icons.h"
#include "state/player/Player.h"
#include "world/areas/AreaManager.h"

static BubbleGroup* NewTimerGroup(Area& area) {
    BubbleNode* anchor = Bubbles::GetBubbleNode(&area.GetObject());
    return anchor ? anchor->GroupAdd("timer") : nullptr;
}

void AreaBubbleCreator::Init() {
    Player::OnBeforeLoad.AddOnce<&HideAll>();
    Area::OnTimerBegin.AddOnce<&PutTimer>();
    Area::OnTimerEnd.AddOnce<&PutFinishedIcon>();
    Area::OnGlobalUnlocked.AddOnce<&RefreshIcons>();
}

void AreaBubbleCreator::PutTimer(Area& area) {
    if (BubbleGroup* group = NewTimerGroup(area)) group->AddPrefab(BubbleType::Clock);
}

void AreaBubbleCreator::PutFinishedIcon(Area& area) {
    ExBubbleIcon::Icon(NewTimerGroup(area), Bubbles::GetSprite(Icons::area));
}

// A timer that ends in the very second of a load never runs, so nothing else would mark its area.
void AreaBubbleCreator::RefreshIcons(Area& area, bool unlocked) {
    // An area without a finish time gets no icon, and one whose timer still runs gets it later
    // from OnTimerEnd.
    if (unlocked) Bubbles::HideAll(&area.GetObject());
    else if (area.UnlockFinishTime() > 0 && !area.IsTimerRunning()) PutFinishedIcon(area);
}

// Passing true merely picks the branch that hides; it says nothing about the area itself.
void AreaBubbleCreator::HideAll() {
    if (const AreaManager* manager = AreaManager::Instance())
        for (Area* area : manager->AllAreas()) RefreshIcons(*area, true);
}
