/*
 * Keeps a bubble over its object that shows the medal of the highest claimable rung. Refresh does
 * all the work, called by the manager's event and once by OnEnable; currentShownLevel lets it skip
 * a rung that is already shown.
 */
#include "game_steps/achievements/AchievementBubble.h"

#include "camera/bubbles/BubbleIcon.h"
#include "camera/bubbles/BubbleNode.h"
#include "core/collections/ExList.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "game_steps/achievements/AchievementManager.h"

FIELDS(AchievementBubble, levelSprites, bubbleNode)

static constexpr std::string_view groupKey = "achievementsBubble";

void AchievementBubble::OnEnable() {
    AchievementManager* achievements = AchievementManager::Instance();
    if (!achievements) return;
    achievements->OnAchievementReady.AddOnce<&AchievementBubble::Refresh>(this);
    // The event comes only on a change, so a reward that was ready before this was enabled has to
    // be asked for.
    if (Player::IsAtHome() && achievements->IsUnlocked()) Refresh(achievements->GetDoneAchievementLevel());
}

void AchievementBubble::OnDisable() {
    if (AchievementManager* achievements = AchievementManager::Instance())
        achievements->OnAchievementReady.Remove<&AchievementBubble::Refresh>(this);
}

void AchievementBubble::Refresh(int rung) {
    if (std::exchange(currentShownLevel, rung) == rung) return;
    if (!ExList::IsInRange(levelSprites, rung)) {
        // Out of its group, which would else stay chosen, and hide what others show there.
        if (BubbleIcon* shown = std::exchange(bubble, nullptr)) shown->Remove();
        return;
    }
    if (!bubbleNode) bubbleNode = Bubbles::GetBubbleNode(&GetObject());
    // The bubble is made on first need and then kept; another rung merely changes its sprite.
    if (!bubble && bubbleNode) bubble = bubbleNode->GroupAdd(groupKey)->AddPrefab<BubbleIcon>(BubbleType::Drop);
    if (bubble) bubble->Set(levelSprites[size_t(rung)]);
}
