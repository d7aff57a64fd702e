#include "services/BankTest.h"
#include "services/ads/InterstitialsVostek.h"
#include "support/TestInterface.h"
#include "ui_widgets/dialogs/UIDialog.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

double shown = 0;
void NoteGain(int, double count, SceneObject*, DisplayType, bool) { shown += count; }

class InterstitialPresent : public BankTest {
protected:
    void Begin(std::string_view items) {
        Good("pouch", 1, R"("Page": "gems", "Image": "bank/pictures/gems_pouch", "Sticker": "bank/stickers/Popular",
            "BundleContent": [{ "Item": { "item": "gems", "count": 9 } }])");
        Start(TestInterface::With(R"({ "use": "windows/Bank" }, { "use": "windows/Dialog" })") +
              Format(R"(, { "interstitialReward": { "rewardItems": {0} } })", items));
        TestInterface::Settle();
        Items().ItemUpdatedEventEnd.Add<&NoteGain>();
    }
    static void Watch(bool ok = true) {
        shown = 0;
        InterstitialsVostek::OnInterShown(ok, "ShopWindow", "net");
        TestInterface::Settle();
    }
};

TEST_F(InterstitialPresent, ItComesOnceHoweverTheDialogEnds) {
    Begin(R"({ "gems": 2 })");
    Watch(false);
    EXPECT_EQ(Count("gems"), 0);
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());

    const std::function<void()> ends[] = {
        [] { TapWidget("Dialog/buttons"); },
        [] { TestInterface::PressBack(); },
        [] {
            UIDialog::Show("another", {UIDialog::AddTextLabel("request")});
            TestInterface::Settle();
            WindowBase::Close<UIDialog>();
        },
    };
    for (double owned = 0; const auto& end : ends) {
        Watch();
        EXPECT_EQ(Count("gems"), owned += 2);
        EXPECT_EQ(shown, 0) << "it flies when the dialog is answered";
        end();
        TestInterface::Settle();
        EXPECT_EQ(shown, 2);
        if (&end == &ends[0]) {
            EXPECT_THAT(TestInterface::OpenWindows(), ElementsAre("UIBank"));
            EXPECT_TRUE(FindWidget("Bank/noAds"));
            TestInterface::PressBack();
            TestInterface::Settle();
        }
    }
    EXPECT_EQ(Count("gems"), 6);
}

TEST_F(InterstitialPresent, WithoutItemsThereIsNoDialog) {
    Begin("{}");
    Watch();
    EXPECT_THAT(TestInterface::OpenWindows(), IsEmpty());
}

}
