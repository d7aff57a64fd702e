/*
 * Runs short scripts against a puppy on the map and checks the steps that fill its needs, wait for
 * its care and lead to its reward timer. A script is a list of step texts: ThePet makes the puppy
 * the script's target, and the steps after it act on that target. A closing Pause keeps the script
 * playing so that its state can be checked; without one it ends by itself once its last step is
 * done.
 */
#include "economy/pricing/GamePricing.h"
#include "game_steps/ScriptTest.h"
#include "side_features/pet/EntityTamagochi.h"
#include "ui/pointers/FloatingGUI.h"

namespace {

using testing::ElementsAre;

// The puppy of the village: bread and cheese, wheat and milk, twelve strokes.
class PetSteps : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        Build(R"({ "use": "services/Pricing" })");
        for (const char* food : {"bread", "wheat", "milk"}) Give(food, 9);
        pet = &Create<EntityTamagochi>("puppy", {8, 0, 8});
        RunFor(1);
    }
    std::vector<int> Needs() const {
        std::vector<int> needs;
        for (const MetricSettings* metric : pet->Metrics()) needs.push_back(metric->Current());
        return needs;
    }
    static std::string Complete(std::string_view mode) {
        return Format(R"("tutorialActionCompleteTamagochiTasks": { "mode": "{0}" })", mode);
    }

    static inline const std::string ThePet = R"("tutorialActionSetTarget": { "kinds": ["puppy"] })";
    Ref<EntityTamagochi> pet;
};

}

TEST_F(PetSteps, MeetItsNeedsOrLeaveALittleToDo) {
    Run({ThePet, Complete("LeftOne"), Pause});
    EXPECT_THAT(Needs(), ElementsAre(75, 50, 6));
    EXPECT_FALSE(pet->RewardIsGenerating());
    Run({ThePet, Complete("Full"), Pause}, "second");
    EXPECT_THAT(Needs(), ElementsAre(100, 100, 12));
    EXPECT_TRUE(pet->RewardIsGenerating()) << "Or nothing would be left for the player to do";
}

TEST_F(PetSteps, WaitForItsCare) {
    auto isWaiting = [&] { return script->IsPlaying(); };
    Run({R"("tutorialConditionsMetricComplete": {})"});
    EXPECT_FALSE(isWaiting()) << "There is no pet among the targets";
    // No need has this number, so the condition passes at once instead of holding up the script.
    Run({ThePet, R"("tutorialConditionsMetricComplete": { "metricNum": 7 })"}, "unknown");
    EXPECT_FALSE(isWaiting());
    Run({ThePet, R"("tutorialConditionsOnFeeded": {})", R"("tutorialConditionsMetricComplete": { "metricNum": 1 })"},
        "care");
    pet->AddItem(ItemId("wheat"));
    EXPECT_TRUE(isWaiting());
    // Steps count from zero: the wheat has ended the step at 1, and the need asked for at 2 still
    // lacks its milk.
    EXPECT_EQ(script->CurrentStage(), &StepAt(2));
    pet->AddItem(ItemId("milk"));
    EXPECT_FALSE(isWaiting());
}

TEST_F(PetSteps, LeadToItsTimerAndFreeTheSpeedUpForThatTime) {
    // Taken before any script runs, as the price to which the last check must return.
    const double price = GamePricing::SpeedUpPrice(600, &pet->GetEntityData());
    Run({ThePet, R"("tutorialActionSpeedUpTamagochi": {})"}, "early");
    EXPECT_FALSE(script->IsPlaying()) << "Nothing is there to be sped up";
    // Counted from zero, the free speed-up is step 3. The price is 0 while it runs; pet->SpeedUp()
    // ends it, which leads to the Pause at 4 and brings the old price back.
    Run({Restrict, ThePet, Complete("Full"), R"("tutorialActionSpeedUpTamagochi": { "FreeSpeedup": true })", Pause});
    EXPECT_EQ(GamePricing::SpeedUpPrice(600, &pet->GetEntityData()), 0);
    EXPECT_EQ(FloatingGUI::GetTarget(script.Get()), pet->ViewGameObject());
    EXPECT_TRUE(MayTap(*pet));
    EXPECT_FALSE(MayTap(*a));
    pet->SpeedUp();
    EXPECT_EQ(script->CurrentStage(), &StepAt(4));
    EXPECT_FALSE(FloatingGUI::DoesExists(script.Get()));
    EXPECT_EQ(GamePricing::SpeedUpPrice(600, &pet->GetEntityData()), price);
    EXPECT_TRUE(pet->RewardIsReady());
}
