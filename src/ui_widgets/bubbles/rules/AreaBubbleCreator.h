#pragma once

class Area;

// Hangs a clock over an area whose timer runs, and the area's icon over one that waits to be opened.
class AreaBubbleCreator {
public:
    static void Init();
    static void PutTimer(Area& area);
    static void PutFinishedIcon(Area& area);
    static void RefreshIcons(Area& area, bool unlocked);
    static void HideAll();
};
