/*
 * Works out how much experience the player is to get and adds it to his items as a count of the
 * experience item. An amount of zero or less completes the step at once and adds nothing.
 * Otherwise the step ends right after the gift or, with WaitForAnim, when the experience bar
 * reports the end of its animation.
 */
#include "game_steps/economy/TutorialActionGiveExp.h"

#include "economy/experience/PlayerExperienceHelper.h"
#include "engine/object/Fields.h"
#include "state/items/PlayerItems.h"
#include "ui/bars/UIExpSlider.h"

FIELDS(TutorialActionGiveExp, GiveType, Level, GiveExp, WaitForAnim)
CONSTANTS(TutorialActionGiveExp, Name)

double TutorialActionGiveExp::Amount() const {
    const Player& player = *Player::Current();
    const double held = PlayerItems::Current()->ItemCount(Item::ExperienceID());
    switch (GiveType) {
    // Items come whole, and rounding down would leave him just short.
    case Type::ToLevel: return std::ceil(PlayerExperienceHelper::ExpNeedToLevel(player, Level));
    case Type::ToNextLevel: return std::ceil(PlayerExperienceHelper::ExpNeedToLevel(player));
    case Type::ToPercentage: {
        const double whole = PlayerExperienceHelper::ExpNeedToLevel(player) + held;
        // With 40 held, 60 still lacking and GiveExp 50, whole is 100, so 50 - 40 = 10 is given.
        return double(RoundTo<int64_t>(whole * double(float(GiveExp) / 100))) - held;
    }
    case Type::ToExactValue: return GiveExp - held;
    case Type::ExactValue: break;
    }
    return GiveExp;
}

void TutorialActionGiveExp::Begin() {
    const double amount = Amount();
    if (amount <= 0) return Complete();
    const uint32_t begun = Phase();
    PlayerItems::Current()->AddItem(Item::ExperienceID(), amount, nullptr, ProcessMethod::NoCheck);
    // Adding the item can set off listeners that move the script on, and then this step must
    // neither listen nor complete.
    if (!IsStillIn(begun)) return;
    if (WaitForAnim) Listen<&Self::Complete>(UIExpSlider::OnAnimationEnd);
    else Complete();
}
