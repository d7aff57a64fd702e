/*
 * Runs the program from the command line to its exit code. Main reads the options, chooses the
 * save folder and then either plays in a window or computes frames until it can save a picture.
 * Both ways build a Session, which starts the server, opens the window, wires the game and loads
 * the first scene, in that order. The save folder must be chosen before, since the server keeps
 * its files below it.
 */
#include "app/FullTown.h"
#include "app/GameScript.h"
#include "app/NewFarm.h"
#include "app/Options.h"
#include "app/Preview.h"
#include "app/Startup.h"
#include "engine/draw/PictureEntry.h"
#include "engine/draw/Sheet.h"
#include "engine/scene/Application.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "engine/system/Clock.h"
#include "engine/system/CrashTrace.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/system/SaveFolderLock.h"
#include "online/network/StandInServer.h"

#include <iostream>

static TouchScript ReadTouches(const std::string& file) {
    if (file.empty()) return {};
    // Reads the input to its end before anything plays; a run for a picture takes its lines one at
    // a time instead.
    if (file == "-") return GameScript::Read(std::string(std::istreambuf_iterator<char>(std::cin), {}));
    auto text = Disk::Read(file);
    if (!text) throw std::runtime_error(Format("Can't read {0}", file));
    return GameScript::Read(*text);
}

static void PrintHelp() { std::cout << Options::Usage << TouchScript::Usage << GameScript::Usage; }

// The caller owns throwAway, so that a temporary folder outlasts the session that saves into it. A
// plain run in a window without --saves sets no folder here.
static void ChooseSaveFolder(const Options& options, std::optional<Disk::TemporaryFolder>& throwAway) {
    namespace fs = std::filesystem;
    const bool isNew = options.level || options.town;
    if (isNew && fs::exists(options.saves) && !fs::is_empty(options.saves))
        throw std::invalid_argument(
            Format("{0} begins a new farm, but {1} is not empty", options.town ? "--town" : "--level", options.saves));
    if (!options.saves.empty()) Disk::SetSaveFolder(options.saves);
    else if (isNew || !options.shot.empty()) Disk::SetSaveFolder(throwAway.emplace().GetPath());
}

static std::unique_ptr<StandInServer> StartServer(const Options& options) {
    return options.online ? std::make_unique<StandInServer>(Disk::SaveFolder() / "server") : nullptr;
}

// The game from its start to its end, as the options want it.
struct Session {
    Session(const Options& options, AppWindow::Kind window) : server(StartServer(options)) {
        AppWindow& opened = application.OpenWindow(window, options.size, "Farm and Town");
        if (options.fitsDisplay) opened.FitDisplay();
        if (const PictureEntry* barn = PictureEntry::Find("storage_barn")) opened.SetIcon(barn->ReadPixels());
        Sheet::Get().Reserve(Sheet::PagesOfTown);
        Startup::BeforeFirstScene();
        // Must come before the scene is loaded, as the level is meant for the profile that is made
        // then.
        if (options.town) FullTown::Set();
        else if (options.level) NewFarm::BeginAt(*options.level);
        if (!options.show.empty()) Preview::Show(options.show);
        else Scenes::Load(options.scene.empty() ? Startup::FirstScene : options.scene);
        Startup::AfterFirstScene();
        if (!options.open.empty()) Preview::OpenWindow(options.open);
    }

    // Members are built in this order and destroyed in reverse: the application ends first, then
    // the server, and the lock goes last, when neither can write any more.
    SaveFolderLock lock;
    std::unique_ptr<StandInServer> server;
    Application application;
};

static void Play(const Options& options, TouchScript touches) {
    Session session(options, AppWindow::Kind::OnDisplay);
    session.application.Run([&] { touches.Play(); });
}

static constexpr double frame = 1.0 / 60;

static void PlayToTheEnd(TouchScript touches) {
    for (; !touches.IsOver() && !Application::IsQuitting(); FrameLoop::Run(frame)) touches.Play();
}

// Time passes as fast as the frames can be computed, and only those for pictures are drawn. It stands still while the
// standard input has no line, so that somebody can look at a picture before he goes on.
static void TakePicture(const Options& options) {
    const bool fromInput = options.touches == "-";
    TouchScript touches = fromInput ? TouchScript() : ReadTouches(options.touches);
    // Clock and random numbers are set before the session, so that the start of the game already
    // runs on them.
    Clock::SetManual(Clock::UnixNow(), Clock::UtcOffset(Clock::UnixNow()));
    Random::Seed(1);

    Session session(options, AppWindow::Kind::OffScreen);
    PlayToTheEnd(std::move(touches));
    // The empty lines before it keep its number in the messages.
    std::string before;
    for (std::string line; fromInput && !Application::IsQuitting() && std::getline(std::cin, line); before += '\n')
        PlayToTheEnd(GameScript::Read(before + line));
    // Without --seconds this is 2 * 60 = 120 frames; 0 goes straight to the picture.
    int framesLeft = RoundTo(options.seconds.value_or(2) / frame);
    for (; framesLeft > 0 && !Application::IsQuitting(); --framesLeft) FrameLoop::Run(frame);
    GameScript::SavePicture(options.shot);
}

// The try covers the whole body, so a failure anywhere in it is printed and gives 2. Otherwise a
// run in a window gives 0, and a picture gives 1 if errors were logged.
int main(int count, char** arguments) try {
    CrashTrace::Begin();
    Options options = Options::Parse({arguments + 1, arguments + count});
    if (options.help) return PrintHelp(), 0;
    if (options.shot.empty() && !AppWindow::HasDisplay()) {
        std::puts("There is no display: playing a few seconds without one.");
        options.shot = Disk::ProgramFolder() / "play.png";
        options.seconds = options.seconds.value_or(4);
    }
    std::optional<Disk::TemporaryFolder> throwAwaySaves;
    ChooseSaveFolder(options, throwAwaySaves);
    // The touches are read before the session is built, so a faulty script ends the run before a
    // window opens.
    if (options.shot.empty()) return Play(options, ReadTouches(options.touches)), 0;
    TakePicture(options);
    return Log::ErrorCount() == 0 ? 0 : 1;
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 2;
}
