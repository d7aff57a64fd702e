#pragma once

#include "windows/shop/ShopItem.h"

// On the shop's window: it shows the way from the cards to the map. Some goods have a place of their own there, an
// animal its yard and a field the ground beside the others; the map moves, so that the shop doesn't hide it.
class WayToMap : public Component {
    OBJECT(WayToMap, Component)
public:
    // For the kind that the shop was opened at; else, at a tab, for the first that has a place, if the shop hides that.
    void Prepare(std::span<const ShopItem::Info> rows);
    // To a player who taps a card, and wonders what to do.
    void Show(const ShopItem& card);
    void Say(const std::string& text) const;

    void OnWake() override;
    void OnDisable() override { StopLeading(); }

private:
    enum class Finding : uint8_t { Anywhere, UnderShop };

    bool MakeRoom(EntityData& kind, Finding finding) const;
    bool IsUnderShop(const Bounds& place) const;
    bool HasJustScrolled() const;
    // By the open shop, in pixels from the left and from below.
    Vector2 Covered() const;
    Vector3 MiddleOfMap() const;
    void OnScrolled();
    void OnArrivalShown(Vector2& covered);
    Routine Lead();
    void StopLeading();
    void OnPressed(bool) { StopLeading(); }

    std::vector<Ref<SceneObject>> advice;  // that draws attention to itself
    Ref<Frame> besideShop;                 // over the map: where the hand leads with goods that go anywhere

    std::optional<double> scrolled;  // when he last moved the map himself
    RoutineHandle leading;
};
