#pragma once

class Area;

// Answers a tap on a locked area: tells what is missing, offers it, shows its timer, or opens it.
namespace AreaSelectionGUI {

void Init();
void OnSelected(Area& area);

}
