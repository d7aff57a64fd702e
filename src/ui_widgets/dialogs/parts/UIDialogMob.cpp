/*
 * Shows the record's character, with a speech bubble if it has something to say.
 */
#include "ui_widgets/dialogs/parts/UIDialogMob.h"

#include "engine/object/Fields.h"
#include "engine/ui/Text.h"
#include "state/characters/CharacterPrefabs.h"
#include "town/units/MobPrefabPool.h"

FIELDS(UIDialogMob, mobBubble, mobBubbleText, characterPool)

static bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

void UIDialogMob::Init(UIDialog&, const Element& record) {
    auto mob = Expect<DialogElements::Mob>(record);
    mobBubbleText->SetText(mob->bubbleText);
    mobBubble->SetActive(!mob->bubbleText.empty());

    // An animation of mere spaces counts as none, and the character is then set up without one.
    // For an unknown id the animation isn't used at all.
    const SceneObject* character = CharacterPrefabs::GetByEntity(mob->id);
    if (!character) characterPool->Init(characterPool->PrefabDefault());
    else if (IsBlank(mob->animation)) characterPool->Init(character);
    else characterPool->Init(character, mob->animation);
}
