#pragma once

#include "ui/scrolling/PooledScrollPanel.h"

// The name for a panel of several columns.
class PooledScrollGridPanel : public PooledScrollPanel {
    OBJECT(PooledScrollGridPanel, PooledScrollPanel)
};
