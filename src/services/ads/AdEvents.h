#pragma once

namespace ads {

// Reports what was watched, and what failed, to the statistics.
class AdEvents {
public:
    static void SubscribeEvents();
};

}
