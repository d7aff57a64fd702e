#include "side_features/interiors/InteriorData.h"

std::vector<std::string> InteriorData::roomList() { return {}; }
const RoomData* InteriorData::GetRoom(std::string_view) { return nullptr; }
