/*
 * Turns an icon's JSON settings or an SVG drawing into a picture: its pixels together with the
 * facts about them as JSON. Both ways gather the settings first, let Facts() settle defaults and
 * pixel size, and then produce a surface of exactly that size. A drawing may refer to icons, which
 * are written into its text before it is parsed. Unusable input ends in an exception.
 */
#include "Baker.h"

#include "Files.h"
#include "engine/draw/SheetFormat.h"

#include <librsvg/rsvg.h>

using nlohmann::json;

namespace {

constexpr double iconPixels = 256, iconSize = 128, iconDensity = 1.5, drawingDensity = 2;
constexpr double mostPixels = Engine::SheetFormat::PageSize - 2 * Engine::SheetFormat::Padding;

// One number stands for all.
std::vector<double> Numbers(const json& settings, const char* key, size_t count, double fallback) {
    json value = settings.value(key, json(fallback));
    std::vector<double> numbers =
        value.is_array() ? value.get<std::vector<double>>() : std::vector{value.get<double>()};
    // The copy matters: assign() may not be given a reference to an element of the vector it
    // overwrites.
    if (numbers.size() == 1) numbers.assign(count, double(numbers[0]));
    if (numbers.size() != count) throw std::runtime_error(key + (" needs " + std::to_string(count)) + " numbers");
    return numbers;
}

json Facts(const json& settings, double density, double pixelLimit) {
    auto size = Numbers(settings, "size", 2, iconSize);
    // The density gives way when the longer side would pass the limit: an icon of 256 by 128 at
    // 1.5 would be 384 pixels wide, so it is made at 1, as 256 by 128.
    density = std::min(Numbers(settings, "density", 1, density)[0], pixelLimit / std::max(size[0], size[1]));
    // Written as a negation so that NaN fails too. A size of 0 merely makes the limit above
    // infinite and is caught here.
    if (!(size[0] > 0 && size[1] > 0 && density > 0)) throw std::runtime_error("it has no size");
    auto pixels = [&](double side) { return std::max(1L, std::lround(side * density)); };
    json facts{{"size", size},
               {"pixels", {pixels(size[0]), pixels(size[1])}},
               {"pivot", Numbers(settings, "pivot", 2, 0.5)},
               {"margins", Numbers(settings, "margins", 4, 0)}};
    if (settings.contains("pixelsPerUnit")) facts["pixelsPerUnit"] = Numbers(settings, "pixelsPerUnit", 1, 0)[0];
    return facts;
}

// The data- attributes of the outermost element, under the names that an icon's file has for them.
json SettingsOf(const std::string& svg) {
    static constexpr std::pair<const char*, const char*> keys[] = {{"data-pivot=", "pivot"},
                                                                   {"data-margins=", "margins"},
                                                                   {"data-density=", "density"},
                                                                   {"data-pixels-per-unit=", "pixelsPerUnit"}};
    size_t start = svg.find("<svg");
    std::string tag = svg.substr(start, svg.find('>', start) - start);
    std::replace(tag.begin(), tag.end(), ',', ' ');
    json settings = json::object();
    for (auto [attribute, key] : keys) {
        size_t at = tag.find(attribute);
        if (at == tag.npos) continue;
        // Skips the quote that opens the value; reading stops at the one that closes it. By now
        // "1,2,3,4" reads "1 2 3 4", and a single number gives a list of one, which Numbers()
        // spreads.
        std::istringstream numbers(tag.substr(at + std::strlen(attribute) + 1));
        settings[key] = std::vector<double>(std::istream_iterator<double>(numbers), {});
    }
    return settings;
}

std::string Base64(const std::string& bytes) {
    // GLib allocates the text, so g_free has to release it.
    std::unique_ptr<char, void (*)(void*)> text(
        g_base64_encode(reinterpret_cast<const guchar*>(bytes.data()), bytes.size()), g_free);
    return text.get();
}

[[noreturn]] void Throw(GError* error) {
    // Copies the message before the error that owns it is freed.
    std::runtime_error failure(error->message);
    g_error_free(error);
    throw failure;
}

}

// Tries the plain name first, and takes empty bytes to mean that there is no such file.
Surface Baker::Icon(const std::string& codePoints) const {
    // The package names some with the mark that asks for colour.
    for (const char* ending : {".webp", "-fe0f.webp"})
        if (std::string bytes = ReadFile(icons / (codePoints + ending)); !bytes.empty())
            return Surface::FromWebp(bytes);
    throw std::runtime_error("there is no icon " + codePoints);
}

Baker::Picture Baker::FromIcon(const std::string& text) const {
    static constexpr std::array<std::string_view, 6> keys{"icon",    "size",          "pivot",
                                                          "margins", "pixelsPerUnit", "density"};
    // The last argument lets the settings contain comments.
    json settings = json::parse(text, nullptr, true, true);
    // Without this check a misspelt member would be passed over and its default used.
    for (const auto& member : settings.items())
        if (std::ranges::count(keys, member.key()) == 0) throw std::runtime_error("unknown member " + member.key());
    json facts = Facts(settings, iconDensity, iconPixels);
    return {facts, Icon(settings.at("icon")).Scaled(facts["pixels"][0], facts["pixels"][1])};
}

std::string Baker::WithIconsInside(std::string svg) const {
    constexpr std::string_view link = "href=\"", scheme = "icon:";
    // The search goes on from the start of the value just handled. An inserted image can't match
    // again, as Base64 text holds no quotes.
    for (size_t at = 0; (at = svg.find(link, at)) != svg.npos;) {
        at += link.size();
        std::string target = svg.substr(at, svg.find('"', at) - at);
        if (target.starts_with(scheme))
            svg.replace(at, target.size(),
                        "data:image/png;base64," + Base64(Icon(target.substr(scheme.size())).ToPng()));
    }
    return svg;
}

Baker::Picture Baker::FromDrawing(const std::string& svg) const {
    std::string whole = WithIconsInside(svg);
    GError* error = nullptr;
    std::unique_ptr<RsvgHandle, void (*)(void*)> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(whole.data()), whole.size(), &error), g_object_unref);
    if (!drawing) Throw(error);
    RsvgRectangle view{};
    if (!rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &view.width, &view.height))
        throw std::runtime_error("its <svg> needs a width and a height");

    json settings = SettingsOf(svg);
    // The size isn't read from the data- attributes: the drawing's own width and height decide it.
    settings["size"] = {view.width, view.height};
    json facts = Facts(settings, drawingDensity, mostPixels);
    int width = facts["pixels"][0], height = facts["pixels"][1];
    Surface surface(width, height);
    surface.Draw([&](cairo_t* context) {
        // Rounding to whole pixels can stretch the two sides differently, so each axis has its own
        // scale and the drawing fills the surface.
        cairo_scale(context, width / view.width, height / view.height);
        if (!rsvg_handle_render_document(drawing.get(), context, &view, &error)) Throw(error);
    });
    return {facts, std::move(surface)};
}
