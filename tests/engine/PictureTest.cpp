/*
 * Covers the way of a picture from art file to quad. Bitmap and Texture decode and refuse image
 * bytes, PictureEntry reads an index entry with its pixels, and Sprite turns that into plain,
 * sliced or tiled quads. The packer tests run the real program on art written to a temporary
 * folder, then read back its index, pixel files and complaints. The last test walks the game's own
 * art and expects a sprite for every picture.
 */
#include "engine/draw/PictureEntry.h"
#include "engine/draw/Sprite.h"
#include "engine/system/Json.h"
#include "support/GameTest.h"

#include <stb_image_write.h>

namespace {

using PictureTest = GameTest;

class PackerTest : public GameTest {
protected:
    void Art(std::string_view file, std::string_view text) { Disk::Write(folder.GetPath() / "art" / file, text); }
    Disk::Path Out(std::string_view file) { return folder.GetPath() / "out" / file; }
    std::string Complaints() { return Disk::Read(folder.GetPath() / "complaints").value(); }

    // None when it fails.
    JsonObject Pack() {
        // Runs inside the temporary folder, so "art", "out" and "complaints" are relative to it.
        // The error stream goes to a file that Complaints() reads after the run.
        std::string command = Format("cd '{0}' && '{1}/packer' art '{2}/{3}' out 2>complaints",
                                     folder.GetPath().string(), Disk::ProgramFolder().string(),
                                     Disk::GameFolder().string(), "node_modules/@lobehub/fluent-emoji-3d/assets");
        // A non-zero exit gives a null object, which tests as false.
        return std::system(command.c_str()) ? nullptr : JsonObject::FromJson(Disk::Read(Out("index.json")).value());
    }

    static std::string Svg(std::string_view attributes, std::string_view content) {
        return Format(R"(<svg xmlns="http://www.w3.org/2000/svg" {0}>{1}</svg>)", attributes, content);
    }

    Disk::TemporaryFolder folder;
};

}

TEST_F(PictureTest, PixelsSurvivePngAndOtherBytesAreRefused) {
    Bitmap bitmap({3, 2}, {10, 20, 30, 40});
    bitmap.Row(1)[2] = {1, 2, 3, 255};
    std::string png = bitmap.ToPng();
    auto texture = Make<Texture>();
    ASSERT_TRUE(texture->Load(png));
    // Its table claims sixteen times the codes that a JPEG can have.
    const std::string crowded = "\xFF\xD8\xFF\xC4\x0F\xFF" + std::string(1, '\0') + std::string(4094, '\xFF');
    for (std::string bytes :
         {png.substr(0, 40), std::string("RIFF....WEBP"), std::string("\xFF\xD8"), std::string(), crowded})
        EXPECT_FALSE(texture->Load(bytes));
    EXPECT_FALSE(texture->SetRgb({2, 2}, std::vector<uint8_t>(11)));
    // The refused loads must leave the earlier picture as it was, size and pixels alike. The last
    // of them is one byte short of the 2 × 2 × 3 = 12 it needs.
    EXPECT_EQ(texture->Size(), bitmap.size);
    EXPECT_EQ(texture->Pixels().pixels, bitmap.pixels);

    auto webp = Disk::Read(Disk::GameFolder() / "node_modules/@lobehub/fluent-emoji-3d/assets/1f35e.webp");
    ASSERT_TRUE(texture->Load(webp.value()));
    EXPECT_EQ(texture->Size(), Vector2Int(256));
}

TEST_F(PictureTest, AJpegIsReadUprightAndOpaque) {
    Bitmap fromTheTop({8, 32}, {0, 0, 255, 255});
    // The JPEG writer takes rows from the top, so the first 16 are the upper half. A Bitmap counts
    // from the bottom, so red is expected in row 28 and blue in row 4.
    std::fill_n(fromTheTop.Row(0), 8 * 16, Color32(255, 0, 0, 255));
    std::string jpeg;
    auto append = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<char*>(bytes), size_t(count));
    };
    ASSERT_TRUE(stbi_write_jpg_to_func(append, &jpeg, 8, 32, 4, fromTheTop.pixels.data(), 95));

    Bitmap read = Bitmap::Decode(jpeg).value();
    ASSERT_EQ(read.size, fromTheTop.size);
    // JPEG loses a little colour, hence the tolerance and the samples taken well away from the
    // border between the halves.
    EXPECT_LT(glm::distance(read.Row(28)[4].ToColor().Parts(), {1, 0, 0, 1}), 0.03f);
    EXPECT_LT(glm::distance(read.Row(4)[4].ToColor().Parts(), {0, 0, 1, 1}), 0.03f);
}

TEST_F(PictureTest, ALostFileGivesTheMarker) {
    PictureEntry entry("lost", JsonObject::FromJson(R"({"pixels": [4, 6]})"));
    EXPECT_EQ(entry.ReadPixels().pixels, PictureEntry::Marker({4, 6}).pixels);
    EXPECT_TRUE(TookOneError("\"lost\""));
}

TEST_F(PictureTest, SlicesKeepTheirMarginsAndTilesTheirSize) {
    PictureEntry entry("panel",
                       JsonObject::FromJson(R"({"pixels": [80, 80], "size": [40, 40], "margins": [10, 0, 20, 0]})"));
    auto sprite = Make<Sprite>(entry);
    // The right edge of each quad, and how far into the picture that is.
    auto edges = [&](SpriteDrawMode mode, float width) {
        Geometry geometry;
        sprite->Add(geometry, {0, 0, width, 40}, {}, mode, 1);
        std::vector<std::pair<int, int>> found;
        // Four vertices make a quad, and the third is its right corner. Its texture coordinate is
        // scaled to the picture's 40 units.
        for (size_t i = 2; i < geometry.vertices.size(); i += 4)
            found.emplace_back(RoundTo(geometry.vertices[i].position.x),
                               RoundTo((geometry.vertices[i].uv.x - sprite->Uv().x) / sprite->Uv().width * 40));
        return found;
    };
    using Edges = std::vector<std::pair<int, int>>;
    // The margins of 10 and 20 keep their size and the middle stretches from 10 to 70.
    EXPECT_EQ(edges(SpriteDrawMode::Sliced, 100), (Edges{{10, 10}, {80, 20}, {100, 40}}));
    // The margins need 30 but get 15, so both are halved to 5 and 10 and the middle disappears.
    EXPECT_EQ(edges(SpriteDrawMode::Sliced, 15), (Edges{{5, 10}, {15, 40}}));
    // The middle has 55 - 30 = 25 to fill: two tiles of 10 and half of a third, cut at 15 in the
    // picture and not squeezed.
    EXPECT_EQ(edges(SpriteDrawMode::Tiled, 55), (Edges{{10, 10}, {20, 20}, {30, 20}, {35, 15}, {55, 40}}));
    EXPECT_EQ(edges(SpriteDrawMode::Tiled, 0), Edges{});
}

TEST_F(PackerTest, BakesIconsAndDrawingsAndOnlyWhatChanged) {
    Art("items/sun.json", R"({"icon": "2600", "size": 40, "pivot": [0.5, 0]})");
    Art("ui/sign.svg",
        Svg(R"(width="40" height="20" data-margins="1 2 3 4")",
            R"(<rect width="10" height="10" fill="#00f"/><image href="icon:1f35e" x="20" width="20" height="20"/>)"));
    JsonObject index = Pack();
    EXPECT_EQ(Complaints(), "");
    PictureEntry sun("sun", index["sun"]), sign("sign", index["sign"]);
    EXPECT_EQ(sun.pivot, Vector2(0.5f, 0));
    EXPECT_EQ(sign.size, Vector2(40, 20));
    EXPECT_EQ(sign.margins, Vector4(1, 2, 3, 4));
    Bitmap pixels = Bitmap::Unpack(Disk::Read(Out("sign.pixels")).value(), sign.pixels).value();
    // The drawing's top left corner is in the high rows here, as a Bitmap counts from the bottom.
    EXPECT_EQ(pixels.Row(30)[10], Color32(0, 0, 255, 255));
    EXPECT_GT(pixels.Row(20)[60].r, 150);

    // Marks the output of the unchanged file. If the second run baked it again, this text would be
    // gone.
    Disk::Write(Out("sun.pixels"), "untouched");
    Art("ui/sign.svg", Svg(R"(width="50" height="50")", R"(<rect x="25" width="25" height="10"/>)"));
    Rect ink = PictureEntry("sign", Pack()["sign"]).ink;
    // Ink is in fractions of the picture, from the lower left. The rectangle covers 0.5 to 1
    // across and 0.8 to 1 up; the box is 0.02 wider where there is room and ends at 1.
    EXPECT_LT(glm::distance(Vector4(ink.Min(), ink.Max()), {0.48f, 0.78f, 1, 1}), 1e-3f);
    EXPECT_EQ(Disk::Read(Out("sun.pixels")), "untouched");
}

TEST_F(PackerTest, LeavesOutWhatIsBrokenAndRefusesTwins) {
    Art("good.json", R"({"icon": "1f35e"})");
    Art("unknown.json", R"({"icon": "ffff"})");
    Art("typo.json", R"({"icon": "1f35e", "sise": 3})");
    Art("torn.svg", "<svg");
    // Broken files are named in the complaints and left out, but the run succeeds with the good
    // one.
    EXPECT_EQ(Pack().Count(), 1u);
    for (const char* name : {"unknown.json", "typo.json", "torn.svg"})
        EXPECT_THAT(Complaints(), testing::HasSubstr(name));
    // Pictures are indexed by file name without folder or extension, so this one clashes with
    // good.json. That fails the whole run, unlike a broken file.
    Art("ui/good.svg", Svg(R"(width="1" height="1")", ""));
    EXPECT_FALSE(Pack());
}

TEST_F(PictureTest, AllOfTheGamesArtIsPacked) {
    for (const Disk::Path& file : std::filesystem::recursive_directory_iterator(Disk::GameFolder() / "art")) {
        // Only drawings and icon descriptions become sprites; fonts.json has the extension but
        // describes no picture.
        if (file.filename() == "fonts.json" || (file.extension() != ".svg" && file.extension() != ".json")) continue;
        EXPECT_TRUE(Sprite::Find(file.stem().string())) << file;
    }
}
