/*
 * Lets a script drive the running game. Read makes a TouchScript from the text and two callbacks:
 * one finds the point on the screen that a name stands for, the other turns a command into an
 * attempt whose result tells whether it worked. Neither gives a point or a success before HasBegun
 * holds. SavePicture also serves as the command "shot".
 */
#include "app/GameScript.h"

#include "app/LoadingScreen.h"
#include "app/NamedThings.h"
#include "camera/GameCamera.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/AppWindow.h"
#include "engine/system/Input.h"
#include "engine/system/Screen.h"
#include "engine/system/Strings.h"
#include "engine/ui/EventSystem.h"
#include "services/bank/BankBundles.h"
#include "services/store/IAPWrapper.h"
#include "state/entities/PlayerEntities.h"
#include "state/items/ItemDatabase.h"
#include "state/items/PlayerItems.h"
#include "state/player/StartingLevel.h"

namespace GameScript {

namespace {

bool Look(std::string_view name) {
    const std::optional<Vector3> place = NamedThings::OnGround(name);
    if (!place || !GameCamera::Instance()) return false;
    // A camera that still followed something could leave the place again.
    GameCamera::Instance()->StopFollow();
    GameCamera::Instance()->ShowInstant(GameCamera::PointFlattenHeight(*place));
    return true;
}

bool Zoom(float share) {
    if (GameCamera::Instance()) GameCamera::Instance()->SetZoom(Clamp01(share));
    return GameCamera::Instance();
}

// A count above 0 gives and the rest takes away, so -3 removes 3. It fails while the player has no
// items object, and for an unknown name.
bool Give(std::string_view item, int count) {
    const ItemData* kind = PlayerItems::Current() ? ItemDatabase::Instance()[item] : nullptr;
    if (!kind) return false;
    if (count > 0) StartingLevel::Give(kind->id, count, DisplayType::DoNotShow);
    else PlayerItems::Current()->RemoveItem(kind->id, -count, nullptr);
    return true;
}

// True means that the tag was found, not that the purchase went through.
bool Buy(std::string_view tag) {
    const VirtualGood* good = BankBundles::getByTag(tag);
    if (good) IAPWrapper::Purchase(good->ShopTag());
    return good;
}

bool Turn() {
    // Without a window only the size is swapped: 1600 by 900 becomes 900 by 1600.
    if (AppWindow::Current()) AppWindow::Current()->Turn();
    else Screen::SetSize({Screen::Size().y, Screen::Size().x});
    return true;
}

// Checks just the form of a command; names are looked up when the attempt is made. A wrong count
// of arguments or a number that can't be read gives null, as "give bread x" does.
TouchScript::Attempt Parse(std::string_view command, TouchScript::Words arguments) {
    if (arguments.empty()) return command == "turn" ? Turn : nullptr;
    // A copy for the lambdas to keep, as they may run when the script's words are gone.
    const std::string first(arguments[0]);
    if (arguments.size() == 1) {
        if (command == "look") return [=] { return Look(first); };
        if (command == "buy") return [=] { return Buy(first); };
        // SavePicture returns nothing and throws when it fails, so a shot that returns has worked.
        if (command == "shot") return [=] { return SavePicture(first), true; };
        if (auto share = ParseNumber<float>(first); command == "zoom" && share) return [=] { return Zoom(*share); };
    } else if (auto count = ParseNumber<int>(arguments[1]); command == "give" && arguments.size() == 2 && count) {
        return [=] { return Give(first, *count); };
    }
    return nullptr;
}

}

// A farm or camera that doesn't exist holds nothing up; only one that is still loading or opening
// does.
bool HasBegun() {
    const PlayerEntities* farm = PlayerEntities::Active();
    const GameCamera* camera = GameCamera::Instance();
    return !Scenes::Find<LoadingScreen>() && !(farm && farm->IsLoading()) && !(camera && camera->IsOpening());
}

TouchScript Read(std::string_view text) {
    auto locate = [](std::string_view name) {
        const std::optional<Vector2> point = HasBegun() ? NamedThings::OnScreen(name) : std::nullopt;
        // Hidden points are refused only while nothing touches the screen, so a touch under way
        // can still be led to one.
        const bool isUnseen = point && Input::Touches().empty() && EventSystem::IsUnseen(*point);
        return isUnseen ? std::nullopt : point;
    };
    auto command = [](std::string_view name, TouchScript::Words arguments) -> TouchScript::Attempt {
        TouchScript::Attempt attempt = Parse(name, arguments);
        if (!attempt) return nullptr;
        // Asked at each attempt and not at the parsing, so a script can be read while the game
        // still loads.
        return [=] { return HasBegun() && attempt(); };
    };
    return TouchScript(text, {locate, command});
}

void SavePicture(const std::string& file) {
    if (!AppWindow::Current()) throw std::runtime_error("A picture needs a window");
    // Draws the present state for the picture, which also moves the game on by a sixtieth of a
    // second.
    FrameLoop::Run(1.0 / 60, FrameLoop::Drawing::Yes);
    if (!AppWindow::Current()->SavePicture(file)) throw std::runtime_error(Format("Can't write {0}", file));
    std::printf("The picture is %s\n", file.c_str());
}

}
