/*
 * Keeps a quest box in step with the offerwall. News of the quest, of the offers and of the
 * language all lead to one full redraw, while a tap goes straight to the static controller and
 * does not pass through this component.
 */
#include "windows/reward_quests/TapjoyViewController.h"

#include "core/language/Language.h"
#include "core/language/LanguageReciever.h"
#include "engine/object/Fields.h"
#include "services/offerwall/TapjoyVostek.h"
#include "windows/reward_quests/TapjoyQuestController.h"

FIELDS(TapjoyViewController, questBox, titleText, descriptionText)

void TapjoyViewController::OnWake() {
    TapjoyQuestController::onUpdateData.AddOnce<&TapjoyViewController::OnUpdateData>(this);
    questBox->QuestButtonTap.AddOnce<&TapjoyQuestController::QuestButtonPressed>();
    TapjoyVostek::OnOffersChanged.AddOnce<&TapjoyViewController::OnUpdateData>(this);
    LanguageReciever::OnLanguageChanged.AddOnce<&TapjoyViewController::OnUpdateData>(this);
}

void TapjoyViewController::OnUpdateData() {
    questBox->SetMode(TapjoyQuestController::Status());
    questBox->SetTitle(Language::Get(titleText));
    // A language may lack this text; an empty one then replaces whatever stood there.
    questBox->SetDescription(Language::Has(descriptionText) ? Language::Get(descriptionText) : "");
}
