#pragma once

#include "engine/ui/PointerEvent.h"
#include "ui/windows/WindowBase.h"

namespace Engine {
class Image;
class Text;
}
class DatabaseEntry;
class Player;

// Shows what the player has just received, one kind after the other. Each leaves by itself, at a tap, or at a press on
// the world.
class ItemDropInterface : public WindowBase, public IClickHandler {
    OBJECT(ItemDropInterface, WindowBase)
public:
    static ItemDropInterface* Instance() { return instance; }

    // A new entry joins the queue, unless it is there. Just after a payment with gems the queue is emptied instead.
    virtual void Show(const DatabaseEntry& entry, bool isNew);

    void OnWake() override;
    void OnPointerClick(PointerEvent&) override { Close(); }

protected:
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

private:
    void Forget(Player& player, bool);
    void OnWorldPressed(bool clicksAllowed);
    void Advance();
    Routine CloseLater();

    static inline Ref<ItemDropInterface> instance;

    Ref<Image> itemImage;
    Ref<Text> nameText;
    float time = 3;

    std::vector<Ref<const DatabaseEntry>> queue;  // the first is the one shown
    Callback<> drop;                              // at the closing
    RoutineHandle timer;
};
