/*
 * Turns a selected area into one of four answers. For an area in progress that is opening it or
 * showing its timer; for the rest the player's level is tested first, then the neighbours, and
 * only then comes the offer to buy. Taps are answered only after Init has subscribed.
 */
#include "world/areas/AreaSelectionGUI.h"

#include "camera/GameCamera.h"
#include "core/language/Language.h"
#include "presentation/effects/AudioController.h"
#include "state/player/Player.h"
#include "ui/requests/GUIController.h"
#include "ui_widgets/messages/SoaringText.h"
#include "world/areas/AreaManager.h"

namespace AreaSelectionGUI {

namespace {

void LeadToNeighbour(const Area& area) {
    for (Area* neighbour : area.Neighbours) {
        // The first neighbour that can be opened is enough; null entries are skipped.
        if (!neighbour || !neighbour->EnabledForOpen()) continue;
        SoaringText::ShowTag("NeighboursFirst");
        AreaManager::ShowHighlight(neighbour);
        if (GameCamera* camera = GameCamera::Instance()) camera->Show(neighbour->Center());
        return;
    }
    AreaManager::ShowHighlight(nullptr);
}

void Offer(Area& area) {
    GUIController::ShowDialog(Language::Get("expand_territory_name"),
                              {GUIController::AddTextLabel(Language::Get("expand_territory_text")),
                               GUIController::AddItemsListBuy("", area.Price().value_or(ItemList())),
                               GUIController::AddButtonConfirm({&area, [&area] { area.DoUnlock(); }})});
}

void ShowTimer(Area& area) {
    // The last callback has no owner beside it, so it holds a Ref and gives 0 once the area has
    // gone.
    GUIController::ShowProgress(&area, area.UnlockFinishTime(), area.UnlockTimeCashed(), Language::Get("area"),
                                {&area, [&area] { area.SpeedUp(); }}, {},
                                [timed = Ref(&area)] { return timed ? timed->SpeedUpTapTap() : 0; });
}

}

void Init() { AreaManager::OnAreaSelected.AddOnce<&OnSelected>(); }

void OnSelected(Area& area) {
    if (area.UnlockFinishTime() > 0) {
        AreaManager::ShowHighlight(&area);
        // DoUnlock is tried first, so the timer shows only when it refuses.
        if (!area.DoUnlock()) ShowTimer(area);
        return;
    }
    // LeadToNeighbour returns past the sound and highlight below, which would take the highlight
    // off the neighbour it has just shown.
    if (Player::Current()->Level() < area.Level) SoaringText::ShowLocked(area.GetObject().Name(), int(area.Level));
    else if (!area.EnabledForOpen()) return LeadToNeighbour(area);
    else Offer(area);
    AudioController::Play(AudioController::SoundUITap);
    AreaManager::ShowHighlight(&area);
}

}
