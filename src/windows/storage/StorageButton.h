#pragma once

#include "engine/scene/Component.h"

// Beside a button: a tap opens the window of a storage.
class StorageButton : public Component {
    OBJECT(StorageButton, Component)
public:
    void OnWake() override;

private:
    void ShowStorage();

    std::string storage;
};
