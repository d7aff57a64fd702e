#pragma once

// One template alone, to look at: a widget on a canvas, a thing of the world as at the nearest zoom.
namespace Preview {

// A missing template is logged.
void Show(std::string_view templateName);
// Opens the window of that class in the running game, once the player has loaded.
void OpenWindow(std::string_view className);

}
