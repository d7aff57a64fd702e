#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Group.h"

// Pale while an order's goods are missing: its tap then offers them.
inline void ShowSendable(Button& send, bool isReady) {
    send.GetObject().GetOrAddComponent<Group>().SetAlpha(isReady ? 1 : 0.6f);
}
