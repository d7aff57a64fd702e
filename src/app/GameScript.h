#pragma once

#include "engine/system/TouchScript.h"

// Touch scripts that know the game: its things by name, and a few commands that are no touches.
namespace GameScript {

inline constexpr std::string_view Usage =
    R"(  look THING                    move the camera to an entity or a point of the ground
  zoom SHARE                    0 is the nearest, 1 the farthest
  give ITEM N                   into the storage, which grows if it must; -N takes that many away
  buy BUNDLE                    ask the store for the bank's bundle of that tag; then "tap TestStore/buy"
  turn                          the screen, from upright to wide or back
  shot FILE                     save a picture now

A PLACE is one of
  X Y                           pixels from the lower left corner
  bakery    field:3             an entity by its kind, the first or the third; "look" at it if it is out of sight
  FriendGift                    a collectable by its template's name
  @8,-13                        a point of the ground, x and z
  MainDisplay/shop              a widget by its path, of which steps may be left out; "tiles/tile:2" is the second
  Produce/wheat    Shop/cafe    a tile or a row by the kind that it shows; the shop turns to that row
Names wait until the game has loaded, the thing has come to rest and, if it costs something, takes taps. One that
finds nothing within five seconds ends the run with its line's number.
Two taps at one place within 0.4 seconds are a double tap: the second reaches only what took the first.
What costs something takes no tap for 0.4 to 0.9 seconds after it came or changed. After one that came too soon it takes
none until 0.55 seconds have passed without any.
)";

// The game has loaded, and takes touches. A template that is shown alone has nothing to wait for.
bool HasBegun();

// Throws at a line that it doesn't understand.
TouchScript Read(std::string_view text);

// Runs a frame that draws, and saves it. Throws when it can't.
void SavePicture(const std::string& file);

}
