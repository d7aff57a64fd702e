#pragma once

#include "core/ExIcons.h"

// What a player could aim at now.
namespace Sights {

// A point of the screen, and a name that all of its kind share.
struct Sight {
    operator Vector2() const { return point; }

    Vector2 point;
    std::string name;
};
using Points = std::vector<Sight>;

// Only what no other widget covers.
Points Buttons();
Points ShopRows();
Points Tiles();
Points Bubbles();
Points BubblesWith(const Icons& icon);
Points Buildings();
// Also those beyond the screen or behind a widget.
Points Village();
// Those of them that have a queue.
Points Workplaces();
Points Selected();
// The buttons at or below the widgets of that name.
Points ButtonsOf(std::string_view name);

}
