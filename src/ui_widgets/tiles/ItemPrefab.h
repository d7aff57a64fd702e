#pragma once

#include "engine/ui/PointerEvent.h"
#include "state/items/Item.h"
#include "ui/lists/IconPrefab.h"

namespace Engine {
class Button;
}
class DatabaseEntry;
class PlayerItems;

// The tile of an item kind or an entity kind: its icon, a count or a short text, and its hint at a tap.
// A derived class writes `using ItemPrefab::Init;`. Where a flag tells two forms apart, it is strictly a bool.
class ItemPrefab : public IconPrefab, public IPressHandler, public IClickHandler {
    OBJECT(ItemPrefab, IconPrefab)
public:
    Ref<SceneObject> ClickTarget;  // the part that moves; the icon, unless one is named
    bool showHint = false;
    bool ShowFulfilled = false;  // the button for "where do I get this?" is there also when enough is owned

    // With a subscriber, a tap goes here instead of showing the hint.
    Event<ItemPrefab&> OnTapCustom;

    using IconPrefab::Init;
    // Every form with an entry ends here.
    virtual void Init(const DatabaseEntry* entry, Color color, std::string_view text, bool isActive,
                      bool useFontColorSettings);
    virtual void Init(const DatabaseEntry* entry, std::string_view text, bool isActive, bool useFontColorSettings);
    // "3/5", in the good or the bad colour. It follows the player's count until it is hidden or shows something else.
    virtual void Init(const DatabaseEntry* entry, double needed, double owned, bool isActive,
                      bool useFontColorSettings);
    virtual void Init(int itemId, std::string_view text, bool isActive);
    // The count alone, or as what is needed against what the player owns. None shows as "?".
    void Init(const Item& item, std::same_as<bool> auto showWithOwnedCount, bool isActive, bool useFontColorSettings) {
        InitCount(item.Data(), item.Count(), showWithOwnedCount, isActive, useFontColorSettings);
    }
    void Init(const ItemData* kind, double count, std::same_as<bool> auto showWithOwnedCount, bool isActive,
              bool useFontColorSettings) {
        InitCount(kind, count, showWithOwnedCount, isActive, useFontColorSettings);
    }
    // Their usual looks. A need that isn't active is grey.
    void ShowCount(const Item& item) { Init(item, false, true, true); }
    void ShowNeed(const Item& item, bool isActive = true) { Init(item, true, isActive, true); }
    // Their text stays as the template draws it.
    void ShowPlain(const DatabaseEntry* entry, std::string_view text = {}) { Init(entry, text, true, false); }
    void ShowPlainCount(const Item& item) { Init(item, false, true, false); }
    // An entry under another picture, and a picture without any entry.
    void Init(Sprite* sprite, const DatabaseEntry* entry, std::string_view text, bool useFontColorSettings);
    void Init(Sprite* sprite, std::string_view text, bool useFontColorSettings) override;

    const DatabaseEntry* Entry() const;
    // -1 without an entry.
    int EntryID() const;
    // The entry, when it is an item kind.
    const ItemData* ItemKind() const;

    void PlayAnimation(std::string_view state);
    virtual void ShowHint();
    virtual void HideHint();
    void ShowItemSource();

    void OnPointerClick(PointerEvent& event) override;
    void OnLoaded() override;
    void OnWake() override;
    void OnDisable() override { StopFollowingCount(); }

protected:
    // By the local player; 0 without one.
    static double OwnedCount(int itemId);
    static Color NeedColor(double needed, double owned) { return owned >= needed ? GoodColor() : BadColor(); }
    // The player's count of a needed kind has changed.
    virtual void Recount(double owned);

    std::string mask;  // a pattern for the text, where a derived class applies it

private:
    void InitCount(const ItemData* kind, double count, bool showWithOwnedCount, bool isActive,
                   bool useFontColorSettings);
    void SetEntry(const DatabaseEntry* entry);
    void OfferSource(bool isLacking);
    void StopFollowingCount();
    void OnItemsUpdated(int id, double difference);

    Ref<Button> InstantShowButton;

    Ref<const DatabaseEntry> currentItem;
    Ref<PlayerItems> followedItems;
    bool showsNeed = false;
    double currentItemNeeded = 0;
    bool currentItemIsActive = true, currentUseFontColorSettings = true;
};
