#include "core/Messages.h"
#include "core/language/Language.h"
#include "economy/pricing/Payment.h"
#include "support/PlayerTest.h"

namespace {

std::vector<std::string> toasts;
void NoteToast(const std::string& text, float) { toasts.push_back(text); }

using NeutralAnswers = PlayerTest;

TEST_F(NeutralAnswers, WhoLacksMoneyLearnsThatTheBankIsClosed) {
    StartPlayer();
    Messages::OnMessageShowRequested.Add<&NoteToast>();
    Payment::Pay(Stack("gems", 1), {});
    EXPECT_THAT(toasts, testing::ElementsAre(Language::Get("bank_unavailable")));
}

}
