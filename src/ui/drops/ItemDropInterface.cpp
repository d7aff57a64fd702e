/*
 * Runs one window over a queue of entries. Show adds an entry and asks for the window, TryOpen
 * fills it from the front of the queue, and OnOpen starts the timer. On closing, drop calls
 * Advance, which removes the front and calls Show for the next.
 */
#include "ui/drops/ItemDropInterface.h"

#include "camera/GameCamera.h"
#include "core/data/DatabaseEntry.h"
#include "core/language/ExLocalization.h"
#include "economy/pricing/Payment.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/player/Player.h"
#include "ui/windows/GUIManager.h"

FIELDS(ItemDropInterface, itemImage, nameText, time)

void ItemDropInterface::OnWake() {
    instance = this;
    Player::OnBeforeLoad.AddOnce<&ItemDropInterface::Forget>(this);
}

// The next farm may be another one.
void ItemDropInterface::Forget(Player& player, bool) {
    if (Player::IsCurrent(&player)) queue.clear();
}

void ItemDropInterface::Show(const DatabaseEntry& entry, bool isNew) {
    if (Payment::DidPaid()) {
        drop = nullptr;
        queue.clear();
        return;
    }
    // The entry on show is still in the queue, so its id isn't added again either. Advance passes
    // false, as its entry already waits here.
    if (isNew && std::ranges::none_of(queue, [&](const DatabaseEntry* waiting) { return waiting->id == entry.id; }))
        queue.push_back(&entry);
    drop = {this, [this] { Advance(); }};
    GUIManager::OpenWindowQueued(DynamicType());
}

void ItemDropInterface::Advance() {
    // With A and B queued, closing A removes it and shows B. Forget may have emptied the queue
    // while the window was open.
    if (!queue.empty()) queue.erase(queue.begin());
    if (!queue.empty()) Show(*queue.front(), false);
}

bool ItemDropInterface::TryOpen() {
    if (queue.empty()) return false;
    itemImage->SetSprite(queue.front()->icon);
    if (nameText) nameText->SetText(ExLocalization::CapitalLocalize(queue.front()->Name()));
    return true;
}

// The next entry may come while the window is still seen leaving, with the last one's timer running.
void ItemDropInterface::OnOpen() {
    GameCamera::OnPreClick.AddOnce<&ItemDropInterface::OnWorldPressed>(this);
    StartRoutine(timer, CloseLater());
}

Routine ItemDropInterface::CloseLater() {
    co_await Seconds(time);
    // A tap closes the window without stopping this wait.
    if (IsOpened()) Close();
}

void ItemDropInterface::OnWorldPressed(bool) {
    StopAllRoutines();
    Close();
}

void ItemDropInterface::OnClose() {
    // A closed window must no longer answer presses on the world.
    GameCamera::OnPreClick.Remove<&ItemDropInterface::OnWorldPressed>(this);
    drop();
}
