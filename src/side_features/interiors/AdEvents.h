#pragma once

namespace interiors {

// Reports to the statistics how the rooms are decorated.
namespace AdEvents {

void SubscribeEvents();

}

}
