/*
 * Swaps the fonts of a set of texts when the language changes, and can put them back. Targets are
 * gathered once on loading unless they were named. Each change first reverts the last swap, then
 * records the texts' own look if the targets differ, and only then applies the new fonts.
 */
#include "ui/fonts/LanguageFontSwapper.h"

#include "core/language/Language.h"
#include "engine/draw/Font.h"
#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "ui/fonts/LanguageFontSwapperException.h"
#include "ui/fonts/LanguageFontSwapperSettings.h"

FIELDS(LanguageFontSwapper::OrignalState, Target, Font, size, spacing)
FIELDS(LanguageFontSwapper, possibleTargets, isSwapped, RevertInfo)

LanguageFontSwapper::OrignalState LanguageFontSwapper::OrignalState::Of(Text* text) {
    // A null text still yields a state, so RevertInfo stays in step with possibleTargets.
    return text ? OrignalState{text, &text->GetFont(), text->FontSize(), text->LineSpacing()} : OrignalState{};
}

void LanguageFontSwapper::OrignalState::DoRevert() const {
    if (!Target) return;
    Target->SetFont(Font);
    Target->SetFontSize(size);
    Target->SetLineSpacing(spacing);
}

void LanguageFontSwapper::OnLoaded() {
    if (possibleTargets.empty()) GatherTargets(GetObject());
}

void LanguageFontSwapper::GatherTargets(SceneObject& object) {
    if (&object != &GetObject() && object.GetComponent<LanguageFontSwapper>()) return;
    const auto* exception = object.GetComponent<LanguageFontSwapperException>();
    // An exception for the whole tree ends the walk here; one for this object only skips its text
    // and goes on to the children.
    if (exception && !exception->ThisObjectOnly) return;
    if (Text* text = object.GetComponent<Text>(); text && !exception) possibleTargets.push_back(text);
    for (SceneObject* child : object.Children()) GatherTargets(*child);
}

void LanguageFontSwapper::OnWake() {
    // A copy made while swapped is put back first; clearing then makes the next swap record the
    // look afresh.
    Revert();
    RevertInfo.clear();
}

void LanguageFontSwapper::OnEnable() {
    LanguageReciever::OnEnable();
    ChangedLanguage(Language::CurrentLanguage());
}

void LanguageFontSwapper::Revert() {
    // Works from RevertInfo, not possibleTargets, so texts that were since replaced as targets are
    // restored too.
    if (std::exchange(isSwapped, false))
        for (const OrignalState& state : RevertInfo) state.DoRevert();
}

void LanguageFontSwapper::ChangedLanguage(LanguageCode code) {
    // Must come first: swaps are looked up by the usual font and resize the current size. With a
    // factor of 0.5, a 30 would go to 15 and then to 7.
    Revert();
    const auto* info = LanguageFontSwapperSettings::GetInfo(code);
    if (!info) return;
    isSwapped = true;
    if (!std::ranges::equal(RevertInfo, possibleTargets, {}, &OrignalState::Target)) {
        RevertInfo.clear();
        for (Text* text : possibleTargets) RevertInfo.push_back(OrignalState::Of(text));
    }
    for (Text* text : possibleTargets) {
        if (const auto* swap = text ? info->SwapOf(text->GetFont()) : nullptr) swap->ApplyTo(*text);
    }
}
