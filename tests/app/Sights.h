#pragma once

#include "core/ExIcons.h"

// What a player could aim at now, as points of the screen.
namespace Sights {

using Points = std::vector<Vector2>;

// Only what no other widget covers.
Points Buttons();
Points ShopRows();
Points Tiles();
Points Bubbles();
Points BubblesWith(const Icons& icon);
Points Buildings();
// Those of them that have a queue.
Points Workplaces();
Points Selected();
// The buttons at or below the widgets of that name.
Points ButtonsOf(std::string_view name);

}
