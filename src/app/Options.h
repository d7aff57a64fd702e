/*
 * Holds what the command line asked for, with the defaults of a plain run: a wide window, fitted
 * to its display, on the game's own first scene. Parse fills it, and main reads it to choose
 * saves, window, scene and the way to run.
 */
#pragma once

struct Options {
    static constexpr std::string_view Usage = R"(play [--debug] [options]
  --debug           the unoptimised build that the tests use, which is ready far sooner
  --shot FILE       run without a display, draw into a picture and leave
  --seconds N       let that much time pass before the picture, after the touches
  --touches FILE    play touches, written as below; - reads them from the standard input,
                    with --shot line by line as they come
  --level N         begin a throw-away farm at that level, with coins, gems and goods; with --saves, which must be
                    a new folder, it is kept for later runs
  --town            the same with the whole game at once: level 20, all land, everything built and at work
  --show TEMPLATE   show one template alone
  --open CLASS      open that window of the game at the start
  --scene NAME      begin with another scene
  --size WxH        the screen in pixels; --portrait is 900x1600. A window otherwise fits its display
  --online          start the stand-in server (tools/server) beside the game, and use it for every service
  --saves FOLDER    keep the saves there; a run for a picture otherwise begins anew and keeps nothing

Touches, a command a line:
)";

    // Throws at what it doesn't understand.
    static Options Parse(std::span<char* const> arguments);

    // Empty means that the option wasn't given; main tests for that, and a filled "shot" makes it
    // a run for a picture.
    std::string shot, touches, show, open, scene, saves;
    // Unset differs from 0: a picture then waits 2 seconds, or 4 when main itself chose the
    // picture for want of a display.
    std::optional<float> seconds;
    std::optional<int> level;
    Vector2Int size{1600, 900};
    bool fitsDisplay = true;
    bool online = false, town = false, help = false;
};
