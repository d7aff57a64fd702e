#pragma once

// Where a player of the full town finds its windows.
namespace WindowWays {

struct Way {
    std::string_view window;   // its class
    std::string_view touches;  // from the bare village on, as play --touches takes them
};

// A window may have several, for when one leads to nothing that day. What opens by itself or all the time has none.
const std::vector<Way>& All();

}
