#include "app/BareVillage.h"

#include "app/Holdings.h"
#include "app/Sights.h"
#include "camera/GameCamera.h"
#include "core/time/Delay.h"
#include "engine/system/Screen.h"
#include "engine/ui/Button.h"
#include "entities/characters/EntityNPC.h"
#include "entities/construction/EntityBuilder.h"
#include "game_steps/guided/Guidance.h"
#include "online/profiles/Players.h"
#include "quests/steps/Tutorial.h"
#include "quests/steps/TutorialParallel.h"
#include "quests/steps/TutorialStage.h"
#include "quests/steps/Tutorials.h"
#include "services/ads/StandInAds.h"
#include "state/entities/IEntityHidden.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "state/player/StartingLevel.h"
#include "support/PointedAt.h"
#include "support/TestInterface.h"
#include "ui/pointers/FloatingElement.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/GUIManager.h"
#include "ui_widgets/guide/UITutorialInterface.h"
#include "windows/offers/UISuperOfferInterface.h"
#include "windows/settings/UIVoteInterface.h"
#include "world/map/Map.h"

using testing::IsEmpty;

namespace {

bool IsLed() { return GameCamera::GetRestrictions() != GameCamera::Restrictions::None; }
bool IsVisiting() { return Players::ActiveOrLoading() != Player::Current() || Players::IsLoading(); }

// An offer opens at any time.
bool isLooking = false;
bool MayOpen(WindowBase& window) { return !isLooking || !dynamic_cast<UISuperOfferInterface*>(&window); }

}

void BareVillage::LeaveEverything() {
    // A lesson begins a while after the last window, and in its scenes there is nothing to do but watch.
    constexpr int longCalm = 8, patienceWithQuestions = 100;
    for (int tries = 0, calm = 0; tries < 3000 && calm < longCalm; ++tries) {
        const bool isCalm = !TakeStep() && !IsLessonNear();
        calm = isCalm ? calm + 1 : 0;
        // The question for a rating waits for such a calm.
        if (tries < patienceWithQuestions && Delay::IsQueued(GUIManager::GetWindow<UIVoteInterface>())) calm = 0;
        if (calm < longCalm) Frames(5, 0.1);
    }
}

// False when nothing is left to leave.
bool BareVillage::TakeStep() {
    if (FollowLesson()) return true;
    if (auto* ads = dynamic_cast<StandInAds*>(AdMediation::Current.Get())) ads->Close();
    // The back key doesn't end these.
    for (std::string_view way : {"TestStore/cancel", "TestOffers/close", "TestNetwork/cancel", "RoadEdit/cancel"})
        if (SceneObject* button = FindWidget(way)) return TapWidget(*button), true;
    if (SceneObject* question = FindWidget("invitation/box")) return TapWidget(*question), true;
    if (GUIManager::AnyWindowsOpened() || IsVisiting()) return TestInterface::PressBack(), true;
    if (auto cancel = Sights::BubblesWith(Icons::cancel); !cancel.empty()) return Tap(cancel.front()), true;
    const bool isBusy =
        !WindowBase::Opened().empty() || Map::IsDragging() || IsLed() || !Player::GetSaveBlockerList().empty();
    if (isBusy) TestInterface::TapBackground();
    return isBusy;
}

// One that waits for no condition any more leaves him some time, and then begins. Several at once are waited for beside
// each other.
bool BareVillage::IsLessonNear() {
    return std::ranges::any_of(Tutorials::ActiveTutorials(), [](Tutorial* lesson) {
        TutorialStage* stage = lesson ? lesson->CurrentStage() : nullptr;
        return stage && !dynamic_cast<TutorialCondition*>(stage) && !dynamic_cast<TutorialParallel*>(stage);
    });
}

// It lets nothing be touched but what it points at, and has given all that this takes, which he may have lost since.
bool BareVillage::FollowLesson() {
    const bool isFree = !GameCamera::IsRestricted(GameCamera::Restrictions::Clicks);  // also while the camera flies
    if (isFree || Guidance::IsOtherWindowOpen() || FindWidget("TestStore/cancel")) return false;
    // A line is read before anything is done, whatever it points at meanwhile.
    if (const Button* next = UITutorialInterface::NextButton(); next && next->GetObject().IsActiveInScene())
        return TapWidget(next->GetObject()), true;
    for (Tutorial* lesson : Tutorials::ActiveTutorials()) {
        const FloatingElement* pointer = lesson ? FloatingGUI::Get(lesson) : nullptr;
        if (!pointer || !pointer->GetObject().IsActiveInScene()) continue;
        for (ItemData* kind : ItemDatabase::Instance()) {
            const double enough = kind->Settings().IsCurrency ? 5000 : 5;
            if (kind->id != Item::ExperienceID() && PlayerItems::Current()->ItemCount(kind->id) < enough)
                StartingLevel::Give(kind->id, enough, DisplayType::DoNotShow);
        }
        return PointedAt::Obey(*pointer), true;
    }
    return false;
}

// What must be true there

void BareVillage::ExpectNothingStuck() {
    isLooking = true;
    WindowBase::CanOpenGlobal.AddOnce<&MayOpen>();
    Finally looked([] { isLooking = false; });
    LeaveEverything();
    ASSERT_THAT(TestInterface::OpenWindows(), IsEmpty()) << (FindWidget("Guide/line") ? TextOf("Guide/line") : "");
    ASSERT_FALSE(Map::IsDragging());
    // A long flight of the camera takes its time.
    EXPECT_TRUE(RunUntil([] { return !IsLed(); }, 20));
    ExpectTheVillageAlone();
    EXPECT_FALSE(Holdings::IsAQuestDue()) << "It only begins with the next load";
    EXPECT_TRUE(Player::Current()->Save());
    EXPECT_TRUE(RunUntil([] { return NumberAt("money/coins") == PlayerItems::Current()->Coins().Count(); }));
    EXPECT_TRUE(RunUntil([] { return NumberAt("money/gems") == PlayerItems::Current()->Gems().Count(); }));
    LeaveEverything();  // a lesson may have begun meanwhile
    ExpectTouchesToWork();
}

void BareVillage::ExpectTheVillageAlone() {
    EXPECT_FALSE(GUIManager::IsAnyUIHidden());
    for (const auto& window : WindowBase::Existing())
        EXPECT_FALSE(window->GetObject().IsActiveInScene()) << window->DynamicType().name << " is still seen";
    EXPECT_FALSE(PlayerEntities::Current()->GetEntity<EntityBuilder>(&EntityBase::IsTemporary))
        << "An unpaid site stays";
    for (EntityBase* entity : PlayerEntities::Current()->GetEntities()) {
        const auto* hideable = dynamic_cast<IEntityHidden*>(entity);
        const bool mayBeUnseen = dynamic_cast<EntityNPC*>(entity) || (hideable && hideable->IsForcedHidden());
        EXPECT_TRUE(entity->ViewObject() || mayBeUnseen) << entity->Name() << " can't be seen";
    }
}

void BareVillage::ExpectTouchesToWork() {
    const Vector2 middle = Vector2(Screen::Size()) * 0.5f;
    GameCamera::Instance()->ShowInstant({});
    Frames();
    const Vector3 before = GameCamera::Instance()->ScrollOffset();
    Drag(middle, middle + Vector2(150, 0), 0.1);
    EXPECT_FALSE(SamePosition(GameCamera::Instance()->ScrollOffset(), before)) << "The map doesn't scroll";
    TapWidget("bottom/shop");
    EXPECT_THAT(TestInterface::OpenWindows(), testing::Contains("ShopWindow"));
    TestInterface::PressBack();
}

double BareVillage::NumberAt(std::string_view path) {
    std::string digits = TextOf(path);
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    return std::stod(digits);
}
