/*
 * Fills a card from an order and reports a tap with the card's index. Init can be called again for
 * another order, since it replaces the callback and sets the pictures and labels anew. The marks
 * for chosen and ready and the time left are set apart from it.
 */
#include "game_economy/board/BoardCard.h"

#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "ui/lists/GUIList.h"
#include "ui/lists/IconPrefab.h"

FIELDS(BoardCard, button, offer, waiting, chosen, ready, picture, rewards, timeLeft)

void BoardCard::OnWake() { button->OnClick.Add<&BoardCard::OnTap>(this); }

void BoardCard::Init(const SharedOrder& order, float payFactor, Sprite* destination, Callback<int> tapped) {
    GUIItem::Init();
    onTap = std::move(tapped);
    offer->SetActive(!order->IsComplete());
    waiting->SetActive(order->IsComplete());
    picture->SetSprite(destination);

    int count = 0;
    for (const QuestReward& reward : order->Rewards) {
        if (!reward || reward->Visibility == QuestRewardVisibility::Hidden) continue;
        auto* label = rewards->GetItem<IconPrefab>(count++);
        const bool isSecret = reward->Visibility == QuestRewardVisibility::Mystery;
        // Cloned, so that the raised count stays on the card and the order keeps its promised one.
        const QuestReward paid = reward.Clone();
        // In the default rounding mode a half goes to the even number: 10 at a factor of 1.25 is
        // 12.5 and shows as 12.
        paid.SetCount(std::nearbyint(reward.Count() * payFactor));
        // A mystery reward hands over nothing, so the label can't give it away.
        label->ShowPlain(isSecret ? nullptr : &paid);
    }
    rewards->Clear(count);
}

void BoardCard::SetChosen(bool value) { chosen->SetActive(value); }
void BoardCard::SetReady(bool value) { ready->SetActive(value); }
void BoardCard::ShowTimeLeft(std::string_view time) { timeLeft->SetText(time); }
