/*
 * Fills one row of the wall, which shows either its button or its done mark.
 */
#include "services/offerwall/StandInOffer.h"

#include "engine/object/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

FIELDS(StandInOffer, icon, name, reward, button, done)

void StandInOffer::Init(Sprite* picture, const std::string& title, int gems, bool isDone, Callback<> onDo) {
    Init();
    icon->SetSprite(picture);
    name->SetText(title);
    reward->SetText(Format("+{0}", gems));
    // When a row is filled again, the former offer's callback must not run too.
    button->RemoveAllListeners();
    button->AddListener(std::move(onDo));
    button->GetObject().SetActive(!isDone);
    done->SetActive(isDone);
}
