/*
 * Answers the game's questions to the machine from Linux's system files, SDL and the window.
 * Callers go through Current, which gives the replacement if one is set. A link passes two gates:
 * OpenLink checks its scheme, then the virtual HandOverLink looks for a program and passes it on.
 */
#include "engine/system/Device.h"

#include "engine/system/AppWindow.h"
#include "engine/system/Disk.h"
#include "engine/system/Log.h"
#include "engine/system/Preferences.h"

#include <SDL.h>
#include <random>
#include <sys/utsname.h>

namespace Engine {

static Device* replacement;

// The replacement isn't owned: whoever sets it must keep it alive until SetCurrent gets another or
// null.
Device& Device::Current() {
    static Device real;
    return replacement ? *replacement : real;
}

void Device::SetCurrent(Device* device) { replacement = device; }

// Takes the first line that starts with the name, so of several processors the first one answers.
// The result points into the facts, which must outlive it.
static std::string_view ProcessorFact(std::string_view facts, std::string_view name) {
    for (std::string_view line : Split(facts, '\n'))
        if (line.starts_with(name)) return Trim(line.substr(line.find(':') + 1));
    return {};
}

static std::string SystemLanguage() {
    // The list is in order of preference, so its first entry counts. SDL allocates it, and the
    // strings must be copied before it is freed.
    SDL_Locale* locales = SDL_GetPreferredLocales();
    std::string language = locales && locales->language ? locales->language : "";
    if (!language.empty() && locales->country) language += Format("_{0}", locales->country);
    SDL_free(locales);
    return language;
}

DeviceFacts Device::Facts() const {
    utsname system{};
    uname(&system);
    std::string processor = Disk::Read("/proc/cpuinfo").value_or("");
    // Without a product name the machine's architecture stands in, such as "x86_64".
    return {.model = std::string(Trim(Disk::Read("/sys/class/dmi/id/product_name").value_or(system.machine))),
            .name = system.nodename,
            .type = "Desktop",
            .processor = std::string(ProcessorFact(processor, "model name")),
            .operatingSystem = Format("{0} {1}", system.sysname, system.release),
            .memoryMegabytes = SDL_GetSystemRAM(),
            .processorMegahertz = int(ParseNumber<float>(ProcessorFact(processor, "cpu MHz")).value_or(0)),
            .language = SystemLanguage()};
}

std::string Device::Id() const {
    constexpr std::string_view key = Preferences::InstallationIdKey;
    // Saved at once, so that the next start finds the same id. It has 32 hexadecimal digits of
    // four random bits each, 128 bits in all.
    if (!Preferences::Has(key)) {
        std::random_device source;  // not the game's generator: that one may be seeded
        std::string id;
        while (id.size() < 32) id += "0123456789abcdef"[source() % 16];
        Preferences::SetText(key, id);
        Preferences::Save();
    }
    return Preferences::GetText(key);
}

bool Device::OpenLink(std::string_view link) {
    std::string_view scheme = link.substr(0, link.find(':'));
    auto fits = [](uint8_t c) { return std::isalnum(c) || c == '+' || c == '-' || c == '.'; };
    // Without a colon the scheme is the whole link, and the comparison of sizes turns it down. So
    // "mailto:a" has a scheme, while "mailto" and ":a" have none.
    bool hasScheme = !scheme.empty() && scheme.size() < link.size() && std::isalpha(uint8_t(scheme[0])) &&
                     std::ranges::all_of(scheme, fits);
    if (hasScheme && !EqualIgnoringCase(scheme, "file")) return HandOverLink(std::string(link));
    // What follows a question mark stays out of the log.
    Log::Error(Format("Refused to open the link \"{0}\"", link.substr(0, link.find('?'))));
    return false;
}

// Whether a program is registered for it. The desktop's opener itself never tells that it found none.
static bool HasProgramFor(const std::string& scheme) {
    for (std::string_view usual : {"http", "https", "mailto"})
        if (EqualIgnoringCase(scheme, usual)) return true;
    // The scheme goes into a shell command without quotes. It must have passed OpenLink's check,
    // which lets through letters, digits, plus, minus and dot.
    FILE* answer = popen(("xdg-mime query default x-scheme-handler/" + scheme + " 2>/dev/null").c_str(), "r");
    if (!answer) return false;
    // The tool prints the program's name, or nothing when there is none, so the first character is
    // enough.
    const int first = std::fgetc(answer);
    pclose(answer);
    return first != EOF && first != '\n';
}

// SDL passes the link to the desktop's opener as one argument, without a shell.
bool Device::HandOverLink(const std::string& link) {
    const std::string scheme = link.substr(0, link.find(':'));
    if (!HasProgramFor(scheme)) return Log::Info(Format("No program here opens \"{0}\" links", scheme)), false;
    if (SDL_OpenURL(link.c_str()) == 0) return true;
    Log::Error(Format("Can't open a link: {0}", SDL_GetError()));
    return false;
}

void Device::KeepScreenAwake() {
    if (AppWindow* window = AppWindow::Current()) window->KeepScreenAwake();
}

std::string Device::SharedFolder() const { return Disk::SaveFolder() / "shared"; }

void Device::LaunchPackage(std::string_view package) {
    throw std::runtime_error(Format("{0} is not installed", package));
}

void Device::MoveToBackground() {
    if (AppWindow* window = AppWindow::Current()) window->Minimize();
}

}
