/*
 * Plays placeholder ads inside the game and reports the same moments as a real service. Load marks
 * a unit as loading and a routine makes it ready; Show covers the game with it, and Close uncovers
 * it and tells the outcome. Videos count down in OnFrame and close themselves, while a card waits
 * for Close. The unit's name in shown marks that something is covering the game.
 */
#include "services/ads/StandInAds.h"

#include "engine/object/Fields.h"
#include "engine/system/Clock.h"
#include "engine/ui/Bar.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Text.h"
#include "online/network/ServerAddresses.h"
#include "presentation/effects/AudioController.h"
#include "services/ads/UIBannerSpace.h"

FIELDS(StandInAds, video, card, banner, progress, secondsLeft, openSound, closeSound)
METHODS(StandInAds, Close)

void StandInAds::OnWake() {
    if (!Current) Current = this;
}

void StandInAds::Initialize() {
    initialized = true;
    TellInitialized();
}

bool StandInAds::IsAdvertising() { return !ServerAddresses::OnStandIn("/").empty(); }

void StandInAds::Load(AdFormat format, const std::string& adUnit) {
    // Such a request is dropped without any answer, and its unit never becomes ready.
    if (format == AdFormat::Interstitial && !IsAdvertising()) return;
    // A unit that is loading or loaded is already in the map, so a repeated request starts no
    // second routine.
    if (units.emplace(adUnit, false).second) StartRoutine(FinishLoad(adUnit));
}

Routine StandInAds::FinishLoad(std::string adUnit) {
    constexpr float loadSeconds = 1;
    co_await Seconds(loadSeconds);
    units[adUnit] = true;
    Tell(Moment::Loaded, adUnit);
}

bool StandInAds::IsReady(AdFormat, const std::string& adUnit) const {
    const auto unit = units.find(adUnit);
    // While one ad covers the game, no unit is ready, so two can't overlap.
    return unit != units.end() && unit->second && shown.empty();
}

void StandInAds::Show(AdFormat format, const std::string& adUnit) {
    if (!IsReady(format, adUnit)) return Tell(Moment::DisplayFailed, adUnit);
    // A load is good for one show; the unit must be loaded again afterwards.
    units.erase(adUnit);
    shown = adUnit;
    // Zero keeps OnFrame from counting, so a card never ends by itself.
    remaining = format == AdFormat::Rewarded ? VideoSeconds : 0;
    countedSeconds = 0;
    Cover(remaining > 0 ? *video : *card);
    AudioController::Play(openSound);
    Tell(Moment::Displayed, adUnit);
}

void StandInAds::OnFrame() {
    if (remaining <= 0) return;
    remaining -= Clock::Delta();
    if (remaining <= 0) return Close();
    // With 2 of 5 seconds left, the bar stands at 0.6.
    progress->SetValue(1 - remaining / VideoSeconds);
    // The text is set only when the whole second changes: 4.2 and 4.1 both show 5. Show resets the
    // count to 0, so the first frame of a video writes it.
    if (const int seconds = CeilTo(remaining); std::exchange(countedSeconds, seconds) != seconds)
        secondsLeft->SetText(ToText(seconds));
}

void StandInAds::Close() {
    if (shown.empty()) return;
    // Must be read before the next two lines change both values. A card also has nothing
    // remaining, so the video itself must be active.
    const bool watched = video->IsActive() && remaining <= 0;
    remaining = 0;
    Uncover();
    AudioController::Play(closeSound);
    // Emptied before anyone is told, so a listener may ask for the next ad in its answer.
    const std::string adUnit = std::exchange(shown, {});
    // The reward comes before the closing, so a listener hears that it was earned first.
    if (watched) Tell(Moment::RewardReceived, adUnit);
    Tell(Moment::Hidden, adUnit);
}

// The banner

void StandInAds::SetBannerColor(const std::string&, Color color) {
    if (auto* panel = banner->GetComponentBelow<Panel>(true)) panel->SetFill(color);
}

void StandInAds::ShowBanner(const std::string&) {
    // Scaled at each show, as the screen's density or the canvas may have changed since the last
    // one.
    banner->SetLocalScale(Vector3(UIBannerSpace::ToUnits(1)));
    banner->SetActive(true);
}

void StandInAds::HideBanner(const std::string&) { banner->SetActive(false); }
