/*
 * Adds a done or not done look to a needed item, an optional pause of its animator, and a mark
 * with its tweens. Showing a need first resets the tile to unmarked, then picks the mode from the
 * counts. ShowMark is separate and plays the tweens that OnWake has gathered, so it has none to
 * play before that.
 */
#include "ui_widgets/tiles/MarkedItemPrefab.h"

#include "engine/anim/Animator.h"
#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "presentation/switching/ModeSwitcher.h"
#include "presentation/tweens/UITweener.h"

FIELDS(MarkedItemPrefab, Mark, Anims, modes)

void MarkedItemPrefab::Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
                            bool useFontColorSettings) {
    ItemPrefab::Init(entry, color, text, isActive, useFontColorSettings);
    if (Mark) Mark->SetActive(false);
    SetMode(ItemMode::NotMarked);
}

void MarkedItemPrefab::Init(const DatabaseEntry* entry, double needed, double owned, bool isActive, bool) {
    // Recount arrives here too, so a change in the player's count redraws the tile without a
    // delay.
    Init(entry, needed, owned, 0.f, isActive);
}

void MarkedItemPrefab::Init(const DatabaseEntry* entry, double needed, double owned, float delay, bool isActive) {
    // The base calls the colour form above, which hides the mark and sets NotMarked. The mode must
    // be chosen afterwards: with 5 owned of 5 it goes to NotMarked, then to Marked.
    ItemPrefab::Init(entry, needed, owned, isActive, true);
    HoldAnimation(delay);
    SetMode(owned >= needed ? ItemMode::Marked : ItemMode::NotMarked);
}

void MarkedItemPrefab::HoldAnimation(float seconds) {
    if (!Anims) return;
    // An earlier timeout would otherwise start the animator before the new delay is over.
    holding.Stop();
    holding = CallTimeout([this] { Anims->SetSpeed(1); }, seconds);
    // On a hidden tile no timeout runs, and it would stay at its first frame, unseen.
    Anims->SetSpeed(holding.IsRunning() ? 0 : 1);
}

void MarkedItemPrefab::ShowMark(float delay) {
    if (Mark) Mark->SetActive(true);
    for (UITweener* tween : tweeners) {
        if (!tween) continue;
        tween->delay = delay;
        tween->ResetToBeginning();
        tween->PlayForward();
    }
}

// Without a switcher the 0 reads as Marked.
int MarkedItemPrefab::ModeIndex() const { return modes ? modes->Mode() : 0; }

void MarkedItemPrefab::SetModeIndex(int index) {
    if (!modes) return;
    modes->ResetMode();
    modes->SetMode(index);
}

void MarkedItemPrefab::OnWake() {
    ItemPrefab::OnWake();
    for (UITweener* tween : GetObject().GetComponentsBelow<UITweener>(true)) {
        // A button's tweens answer the finger, not the mark.
        const Button* button = tween->GetObject().GetComponentAbove<Button>();
        // A button above the tile itself doesn't exclude its tweens.
        if (button && button->GetObject().IsChildOf(GetObject())) continue;
        tween->method = UITweener::Method::Linear;
        tweeners.push_back(tween);
    }
}
