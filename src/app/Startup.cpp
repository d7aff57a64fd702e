#include "app/Startup.h"

void Startup::BeforeFirstScene() {
    // The engine

    // The game, from the ground up
}

void Startup::AfterFirstScene() {}
