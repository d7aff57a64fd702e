/*
 * Covers the reading of the game's scene, then fades out and destroys itself. OnStart sets two
 * routines going, one for the tips and one for the scene, whose callback keeps the share read in
 * sceneRead; OnFrame makes the bar follow it. The bar doesn't decide when to close: the player's
 * two events do, and the flag "closing" lets only the first of them start the fade.
 */
#include "app/LoadingScreen.h"

#include "engine/object/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "engine/ui/Bar.h"
#include "engine/ui/Group.h"
#include "engine/ui/Text.h"
#include "services/statistics/Statistics.h"
#include "state/player/Player.h"
#include "windows/settings/UISettingsInterface.h"

FIELDS(LoadingScreen, gameScene, title, tips, tipSeconds, fadeSeconds, titleLabel, tipLabel, bar, rider, group)

void LoadingScreen::OnStart() {
    shownAt = Clock::RealNow();
    Statistics::SetEvent(StatEvent::PRELOAD);
    Player::OnAfterLoaded.Add<&LoadingScreen::OnProfileLoaded>(this);
    Player::OnLoadFinished.Add<&LoadingScreen::OnLoadFinished>(this);

    // LoadGame loads in Single mode, so this object must be kept, or its routines wouldn't live to
    // fade it out.
    Scenes::KeepAcrossScenes(GetObject());
    titleLabel->SetText(title.Text());
    StartRoutine(ChangeTips());
    StartRoutine(LoadGame());
}

// The first picture doesn't wait for any of the reading.
Routine LoadingScreen::LoadGame() {
    co_await EndOfFrame();
    co_await NextFrame();
    std::function<void(float)> note = [this](float share) { sceneRead = share; };
    co_await Scenes::LoadOverFrames(gameScene, Scenes::Mode::Single, note);
}

Routine LoadingScreen::ChangeTips() {
    int count = int(tips.size());
    if (count == 0) co_return;
    // A step from 1 to count - 1 can't land on the tip just shown: with 5 tips, tip 3 and a step
    // of 4 give 7 % 5 = 2.
    for (int shown = Random::Range(0, count);; shown = (shown + Random::Range(1, count)) % count) {
        tipLabel->SetText(tips[size_t(shown)].Text());
        co_await RealSeconds(tipSeconds);
    }
}

void LoadingScreen::OnFrame() {
    constexpr float sharePerSecond = 4;
    // The max keeps the bar from going back; at 4 a second, a jump from 0 to 1 takes a quarter of
    // a second.
    ShowProgress(
        MoveTowards(bar->Value(), std::max(bar->Value(), Progress()), sharePerSecond * Clock::UnscaledDelta()));
}

float LoadingScreen::Progress() const {
    constexpr float sceneShare = 0.8f, phaseShare = 0.05f;
    const Player* player = Player::Current();
    // Phases count only once the whole scene is read: that gives 0.8, and phase 2 makes it 0.9.
    int phases = player && sceneRead == 1 ? int(player->LoadingPhase()) : 0;
    return Clamp01(sceneShare * sceneRead + phaseShare * float(phases));
}

void LoadingScreen::ShowProgress(float share) {
    bar->SetValue(share);
    rider->SetAnchoredPosition({share * bar->GetFrame().Size().x, rider->AnchoredPosition().y});
}

void LoadingScreen::OnProfileLoaded(Player& player, bool) {
    if (Player::IsCurrent(&player) && !std::exchange(closing, true)) StartRoutine(FadeOut());
}

void LoadingScreen::OnLoadFinished(Player& player, bool first) {
    // Without a profile that could be read, nothing else has told the screen to go.
    OnProfileLoaded(player, first);
    if (Player::IsCurrent(&player) && !player.Loaded()) UISettingsInterface::TellOfFailedLoad();
}

Routine LoadingScreen::FadeOut() {
    group->SetTouchable(false);
    for (float passed = 0; passed < fadeSeconds; passed += Clock::UnscaledDelta()) {
        float share = passed / fadeSeconds;
        // Slow at first: at half the time alpha is still 1 - 0.25 = 0.75.
        group->SetAlpha(1 - share * share);
        co_await NextFrame();
    }
    Statistics::SetEvent(StatEvent::PRELOAD_COMPLETED,
                         Format("{0}s", RoundTo((Clock::RealNow() - shownAt) * 100) / 100.0));
    // Must stay the last step, since the component goes with its object.
    DestroyNow(&GetObject());
}
