#pragma once

#include "engine/object/Listening.h"
#include "game_economy/board/EntityBoard.h"
#include "ui/windows/EntityWindowBase.h"
#include "ui/windows/ITargetedWindow.h"

namespace Engine {
class Button;
class Text;
}
class BoardCard;
class GUIList;
class LocalizedText;
class PriceButton;

// The orders of a board, a card each, and below them what the chosen one asks for.
class UIBoardInterface : public EntityWindowBase, public ITargetedWindow {
    OBJECT(UIBoardInterface, EntityWindowBase)
public:
    // For an open board of the local player.
    using EntityWindowBase::Open;
    bool Open(EntityBase* entity) override;

    std::vector<Ref<EntityBase>> GetTargets() const override;

    void OnWake() override;

protected:
    bool TryOpen() override { return bool(board); }
    void OnOpen() override;
    void OnClose() override;

private:
    // Those that have a card, which is hidden while the place is empty.
    int Places() const;
    BoardCard& CardOf(int place) const;
    // None when the place is empty.
    SharedOrder OrderAt(int place) const;
    void Choose(int place);
    void ShowOffer(const QuestInfo& order);

    void Refresh();
    void RefreshReady();
    void RefreshSend();
    void RefreshTime();

    void OnSent(EntityBoard&, const SharedOrder& order);
    void Send();
    void Discard();
    void SpeedUp();

    // For the orders that no destination gives.
    Ref<LocalizedText> title;  // the board's name
    StringLocale neighbours;
    Ref<Sprite> neighboursImage;

    Ref<GUIList> cards, tasks;
    Ref<SceneObject> offer, waiting;
    Ref<Text> destination, timeLeft, discardTime;
    Ref<Button> sendButton, discardButton;
    Ref<PriceButton> speedUpButton;

    Ref<EntityBoard> board;
    Listening heard{this};
    int chosenPlace = 0;
};
