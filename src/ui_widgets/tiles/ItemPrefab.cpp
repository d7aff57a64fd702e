/*
 * Fills a tile with an entry's picture and a text, or with a need such as "3/5" that stays current
 * as the player's items change. The forms for an entry lead to the one with a colour, where
 * SetEntry drops the subscription and the need of the earlier content. The form with a need adds
 * its own state only after that, so this order has to stay. A change of the player's items returns
 * through OnItemsUpdated and Recount to the same form. A tap goes to the custom event if it has a
 * subscriber, otherwise to the hint.
 */
#include "ui_widgets/tiles/ItemPrefab.h"

#include "core/text/ShortNumbers.h"
#include "engine/anim/Animator.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Fields.h"
#include "engine/system/Strings.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "state/entities/EntityData.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "ui_widgets/hints/ExItems.h"
#include "ui_widgets/hints/UIItemHint.h"

FIELDS(ItemPrefab, ClickTarget, showHint, mask, InstantShowButton, ShowFulfilled)

// Two long numbers don't fit on a tile; the colour still tells whether there is enough.
static std::string NeedText(double needed, double owned) {
    constexpr double tooLongSum = 200;
    // A need of 5 with 3 owned adds up to 8 and gives "3/5"; a need of 150 with 60 owned adds up
    // to 210, so only the 150 is written.
    if (needed + owned >= tooLongSum) return ToStringShortened(needed);
    return Format("{0}/{1}", ToStringShortened(owned), ToStringShortened(needed));
}

void ItemPrefab::Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
                      bool useFontColorSettings) {
    // The base is told to leave the font colours alone, because the colour is applied below, and
    // only if the caller wants it. A null entry gives a null picture.
    IconPrefab::Init(entry ? entry->icon.Get() : nullptr, text, false);
    SetActive(isActive);
    SetEntry(entry);
    if (useFontColorSettings) ExtendedChangeColor(color, Text);
}

void ItemPrefab::Init(const DatabaseEntry* entry, std::string_view text, bool isActive, bool useFontColorSettings) {
    Init(entry, StandartColor(), text, isActive, useFontColorSettings);
}

void ItemPrefab::Init(const DatabaseEntry* entry, double needed, double owned, bool isActive,
                      bool useFontColorSettings) {
    // This call is virtual and passes through SetEntry, which clears the need and the
    // subscription. The fields below must therefore be set after it, or they would be lost at
    // once.
    Init(entry, NeedColor(needed, owned), NeedText(needed, owned), isActive, useFontColorSettings);
    // SetEntry has set the button as if nothing were lacking; now the real need decides. Owning
    // exactly the needed count is not a lack.
    OfferSource(owned < needed);

    showsNeed = true;
    currentItemNeeded = needed;
    currentItemIsActive = isActive;
    currentUseFontColorSettings = useFontColorSettings;
    // An entity kind may have the id of some item.
    followedItems = ItemKind() ? PlayerItems::Current() : nullptr;
    if (followedItems) followedItems->ItemsUpdatedEvent.AddOnce<&ItemPrefab::OnItemsUpdated>(this);
}

void ItemPrefab::Init(int itemId, std::string_view text, bool isActive) {
    // The item serves only to look up its data; its count of 0 is not shown.
    Init(Item(itemId, 0).Data(), text, isActive, true);
}

void ItemPrefab::Init(Sprite* sprite, const DatabaseEntry* entry, std::string_view text, bool useFontColorSettings) {
    IconPrefab::Init(sprite, text, useFontColorSettings);
    SetEntry(entry);
}

void ItemPrefab::Init(Sprite* sprite, std::string_view text, bool useFontColorSettings) {
    Init(sprite, static_cast<const DatabaseEntry*>(nullptr), text, useFontColorSettings);
}

void ItemPrefab::InitCount(const ItemData* kind, double count, bool showWithOwnedCount, bool isActive,
                           bool useFontColorSettings) {
    // This must come before kind->id is read. The "?" uses the font colours whatever the caller
    // asked for.
    if (!kind) return Init(kind, "?", isActive, true);
    if (showWithOwnedCount) return Init(kind, count, OwnedCount(kind->id), isActive, useFontColorSettings);

    // A plain count keeps the colour that the text has now. The check of showsNeed has to precede
    // Init, which resets that flag.
    Color color = Text ? Text->GetColor() : StandartColor();
    // The verdict on what the tile showed before says nothing about this count.
    if (showsNeed) color = StandartColor();
    Init(kind, color, ToStringShortened(count), isActive, useFontColorSettings);
}

void ItemPrefab::SetEntry(const DatabaseEntry* entry) {
    StopFollowingCount();
    currentItem = entry;
    showsNeed = false;
    // This comes after the new entry is stored, since OfferSource asks ItemKind about the present
    // one.
    OfferSource(false);
}

const DatabaseEntry* ItemPrefab::Entry() const { return currentItem; }
int ItemPrefab::EntryID() const { return currentItem ? currentItem->id : Item::NoKind; }
// Null both without an entry and for an entry of another kind, so one check covers the two cases.
const ItemData* ItemPrefab::ItemKind() const { return dynamic_cast<const ItemData*>(Entry()); }

double ItemPrefab::OwnedCount(int itemId) {
    const PlayerItems* items = PlayerItems::Current();
    return items ? items->ItemCount(itemId) : 0;
}

void ItemPrefab::OfferSource(bool isLacking) {
    // An entity never gets the button, even with ShowFulfilled set.
    if (InstantShowButton) InstantShowButton->GetObject().SetActive(ItemKind() && (isLacking || ShowFulfilled));
}

void ItemPrefab::StopFollowingCount() {
    // The stored pointer is used rather than PlayerItems::Current(), so the tile leaves the very
    // object it subscribed to even if the current one has changed. A repeated call finds null and
    // does nothing.
    if (PlayerItems* items = std::exchange(followedItems, nullptr))
        items->ItemsUpdatedEvent.Remove<&ItemPrefab::OnItemsUpdated>(this);
}

// The difference is ignored and the whole count is read anew, so the tile can't drift from what is
// owned.
void ItemPrefab::OnItemsUpdated(int id, double) {
    // It is still called when an earlier subscriber to this very change has given it something else to show.
    if (followedItems && id == EntryID()) Recount(OwnedCount(id));
}

void ItemPrefab::Recount(double owned) {
    // Being virtual, this lets a derived tile redraw in its own way. It also ends the subscription
    // and makes it again while the event is being told.
    Init(Entry(), currentItemNeeded, owned, currentItemIsActive, currentUseFontColorSettings);
}

void ItemPrefab::PlayAnimation(std::string_view state) {
    if (ItemAnim) ItemAnim->Play(state);
}

void ItemPrefab::ShowHint() {
    UIItemHint* hint = UIItemHint::Find();
    if (!showHint || !hint) return;
    // A currency takes the second branch, like an entry that is no item.
    if (const ItemData* kind = ItemKind(); kind && !kind->Settings().IsCurrency) hint->Init(kind, &GetObject());
    else hint->Init(dynamic_cast<const EntityData*>(Entry()), &GetObject());
}

void ItemPrefab::HideHint() {
    if (UIItemHint* hint = UIItemHint::Find(); hint && hint->IsOpened()) hint->Close();
}

void ItemPrefab::ShowItemSource() {
    if (const ItemData* kind = ItemKind()) ExItems::LeaveWindowsForProducer(kind);
}

void ItemPrefab::OnPointerClick(PointerEvent& event) {
    // The finger must come up on the object it pressed or on something below it, so sliding off
    // the tile cancels the tap.
    bool releasedOnPressed = event.hit && event.pressed && event.hit->IsChildOf(*event.pressed);
    if (!Active() || event.dragging || !releasedOnPressed) return;
    if (!OnTapCustom.IsEmpty()) return OnTapCustom(*this);
    EventSystem::Renew(GetObject());  // its next tap takes the hint away
    ShowHint();
}

void ItemPrefab::OnLoaded() {
    IconPrefab::OnLoaded();
    if (!ClickTarget && Image) ClickTarget = &Image->GetObject();
}

void ItemPrefab::OnWake() {
    IconPrefab::OnWake();
    if (InstantShowButton) InstantShowButton->OnClick.AddOnce<&ItemPrefab::ShowItemSource>(this);
}
