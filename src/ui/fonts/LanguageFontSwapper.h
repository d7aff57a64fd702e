#pragma once

#include "core/language/LanguageReciever.h"

namespace Engine {
class Font;
class Text;
}

// Sets its texts in the fonts of the player's language; see LanguageFontSwapperSettings. Every swap starts from the
// look that they had before the first one, so resizes never add up.
class LanguageFontSwapper : public LanguageReciever {
    OBJECT(LanguageFontSwapper, LanguageReciever)
public:
    struct OrignalState {
        RECORD(OrignalState)
        Ref<Text> Target;
        Ref<Engine::Font> Font;
        float size = 0, spacing = 1;

        static OrignalState Of(Text* text);
        void DoRevert() const;
    };

    const std::vector<Ref<Text>>& TargetTexts() const { return possibleTargets; }
    void SetTargetTexts(std::vector<Ref<Text>> value) { possibleTargets = std::move(value); }

    void ChangedLanguage(LanguageCode code) override;
    void OnLoaded() override;
    void OnWake() override;
    void OnEnable() override;

private:
    void GatherTargets(SceneObject& object);
    void Revert();

    // Unless some are named: the texts below, but for those of another swapper or of an exception.
    std::vector<Ref<Text>> possibleTargets;
    // A copy of swapped texts gets these too, and so knows their own look.
    bool isSwapped = false;
    std::vector<OrignalState> RevertInfo;
};
