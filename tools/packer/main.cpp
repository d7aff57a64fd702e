// packer ART ICONS OUT: bakes the pictures of ART that have changed into OUT, a file of packed pixels each, and notes
// in OUT/index.json what the game must know of them. A broken one is reported and left out; the game shows a marker.
#include "Baker.h"
#include "Files.h"

#include <atomic>
#include <thread>

namespace fs = std::filesystem;
using nlohmann::json;

namespace {

struct Source {
    std::string name;
    fs::path file;
    json facts;  // null while it isn't baked
};

// Keyed by the name without folder or extension, because that name alone makes the .pixels file
// and the index entry. So a/coin.svg and b/coin.json clash, and the throw ends the run before Pack
// writes anything. The map also hands the sources on sorted by name.
std::vector<Source> FindSources(const fs::path& art) {
    std::map<std::string, fs::path> files;
    for (const fs::path& file : fs::recursive_directory_iterator(art)) {
        if (file == art / "fonts.json" || (file.extension() != ".svg" && file.extension() != ".json")) continue;
        if (auto [other, isNew] = files.emplace(file.stem(), file); !isNew)
            throw std::runtime_error(file.string() + " and " + other->second.string() + " have one name");
    }
    std::vector<Source> sources;
    for (const auto& [name, file] : files) sources.push_back({name, file});
    return sources;
}

class Packer {
public:
    // Parsing without exceptions turns a missing or broken index into a discarded value, in which
    // no name is found, so everything is baked. The tools text joins the package.json beside the
    // icons folder with the write time of the running program.
    Packer(const fs::path& icons, const fs::path& out)
        : baker(icons), out(out), before(json::parse(ReadFile(out / "index.json"), nullptr, false)),
          tools(ReadFile(icons.parent_path() / "package.json") +
                std::to_string(fs::last_write_time("/proc/self/exe").time_since_epoch().count())) {}

    // Takes its own copy of the sources, since it drops those that failed. Files are removed last,
    // by the new index: that clears pictures whose source is gone or broken, and anything else in
    // OUT that is neither the index nor a listed .pixels file.
    void Pack(std::vector<Source> sources) const {
        fs::create_directories(out);
        BakeAll(sources);
        std::erase_if(sources, [](const Source& source) { return source.facts.is_null(); });
        json index = json::object();
        for (const Source& source : sources) index[source.name] = source.facts;
        if (before.is_discarded() || index != before) WriteFile(out / "index.json", index.dump());
        for (const fs::path& file : fs::directory_iterator(out))
            if (file != out / "index.json" && (file.extension() != ".pixels" || !index.contains(file.stem())))
                fs::remove(file);
    }

private:
    void BakeAll(std::vector<Source>& sources) const {
        // Each worker draws the next index from the shared counter, so no two touch the same
        // source and the vector needs no lock. The threads are declared after the counter and join
        // when destroyed, so they end before it does and before Pack reads the facts.
        std::atomic<size_t> next = 0;
        // hardware_concurrency may return 0 when it can't tell.
        std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
        for (std::jthread& worker : workers)
            worker = std::jthread([&] {
                for (size_t i; (i = next++) < sources.size();) Bake(sources[i]);
            });
    }

    // Runs on several threads at once and lets no std::exception out, as one leaving a thread
    // would end the program. A picture that can't be baked or written keeps its null facts, by
    // which Pack drops it.
    void Bake(Source& source) const try {
        std::string text = ReadFile(source.file);
        std::string stamp = std::to_string(std::hash<std::string>()(tools + text));
        fs::path pixels = out / (source.name + ".pixels");
        // The name is looked up first because a const json must not be indexed with a key it
        // lacks. The pixels must exist too, or a deleted file would never come back.
        if (before.contains(source.name) && before[source.name].value("stamp", "") == stamp && fs::exists(pixels)) {
            source.facts = before[source.name];
            return;
        }
        Baker::Picture picture = source.file.extension() == ".svg" ? baker.FromDrawing(text) : baker.FromIcon(text);
        // Pixels go before facts, so that a failed write leaves no entry for them.
        WriteFile(pixels, picture.pixels.Pack());
        source.facts = picture.facts;
        source.facts.update({{"stamp", stamp}, {"ink", picture.pixels.Ink()}});
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s is left out: %s\n", source.file.c_str(), failure.what());
    }

    const Baker baker;
    const fs::path out;
    const json before;
    const std::string tools;  // another packer or icon package bakes everything anew
};

}

// Only what stops the whole run gives exit code 1. A broken picture is caught in Bake and leaves
// the code at 0.
int main(int count, char** arguments) try {
    if (count != 4) throw std::runtime_error("usage: packer ART ICONS OUT");
    Packer(arguments[2], arguments[3]).Pack(FindSources(arguments[1]));
} catch (const std::exception& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return 1;
}
