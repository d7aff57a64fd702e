#pragma once

#include "engine/scene/Component.h"

// Beside a button and a storage's counter: a tap opens the window of that storage.
class StorageButton : public Component {
    OBJECT(StorageButton, Component)
public:
    void OnWake() override;

private:
    void ShowStorage();
};
