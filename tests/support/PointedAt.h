#pragma once

class FloatingElement;

// What a player does who goes by the pointers on the screen.
namespace PointedAt {

// Taps what an arrow shows, or drags as a hand does, over all that it visits.
void Obey(const FloatingElement& pointer);

}
