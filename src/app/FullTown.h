#pragma once

// The whole game at once, for whoever wants to see, measure or test it: data/towns/full.json, with each building at
// work. Everything else is as a player of its level has it.
namespace FullTown {

// For the next new profile of the local player.
void Set();

}
