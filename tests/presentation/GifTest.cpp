/*
 * Decodes a tiny GIF and plays it. The sample is joined from a header and four frames kept as hex,
 * so a test can leave out, repeat or patch a piece. Letters turns a texture into text for
 * comparing whole pictures, while Watch notes by index which decoded frame the RawImage shows over
 * time. Player hands the decoded frames straight to a GifSprite, so playback is tested without
 * loading a file.
 */
#include "engine/ui/RawImage.h"
#include "presentation/effects/GifSprite.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

std::string FromHex(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

// As gifsicle wrote it, 3 × 5; only the last frame's own palette was put in by hand.
const std::string head = FromHex("47494638396103000500f10200ff000000ff000000ffffff00"
                                 "21ff0b4e45545343415045322e30030100000021fe0673616d706c6500");
const std::string wholeInterlacedAndKept = FromHex("21f904040a00ff002c0000000003000500400205848306185a00");
const std::string halfClearThenErased = FromHex("21f90409140000002c010001000200020000020314200500");
const std::string instantThenUndone = FromHex("21f9040c0000ff002c00000400030001000002029c0b00");
const std::string ownPalette = FromHex("21f904000f00ff002c000000000100010081000000000000ffffff0000000202540100");
const std::string sample = head + wholeInterlacedAndKept + halfClearThenErased + instantThenUndone + ownPalette + ";";

// Rows from the top.
std::string Letters(const Texture& texture) {
    const Bitmap& bitmap = texture.Pixels();
    std::string text;
    // Row 0 of a bitmap is the lowest, so y runs downwards, and a space follows each row but the
    // last. Channels count as 0 or 1 after the division by 255: yellow gives 1 + 2 + 0 = 3, which
    // is Y. A transparent pixel is a dot whatever its colour.
    for (int y = bitmap.size.y; y-- > 0; text += y ? " " : "")
        for (Color32 pixel : std::span(bitmap.Row(y), size_t(bitmap.size.x)))
            text += pixel.a ? "KRGYBMCW"[pixel.r / 255 + pixel.g / 255 * 2 + pixel.b / 255 * 4] : '.';
    return text;
}

// With 16-bit numbers written over it.
std::string Patched(std::string bytes, size_t place, std::initializer_list<int> numbers) {
    // The low byte goes first, as in GIF. Two bytes are overwritten for a number, so there must be
    // that much room after `place`.
    for (int number : numbers) bytes[place++] = char(number), bytes[place++] = char(number >> 8);
    return bytes;
}

class GifTest : public GameTest {
protected:
    GifSprite& Player() {
        auto& player = Build<GifSprite>(R"({ "parts": ["RawImage", { "is": "GifSprite", "image": "#" }] })");
        player.Textures = Gif::Decode(sample);
        return player;
    }
    // The picture's frame in each of so many steps of 50 ms.
    static std::string Watch(GifSprite& player, int steps) {
        std::string seen;
        // The step is taken after the look, so the first character is the state before any time
        // has passed.
        for (; steps-- > 0; Frames(1, 0.05))
            for (size_t i = 0; i < player.Textures->size(); ++i)
                if ((*player.Textures)[i].texture == player.image->GetTexture()) seen += char('0' + i);
        return seen;
    }
};

// A frame may cover part of the picture, yet each decoded texture is the full 3 × 5, built on what
// the frames before it left. The 2 × 2 patch of the second picture is erased to dots before the
// third, and the yellow row of the third is taken back before the fourth.
TEST_F(GifTest, PartialFramesBecomeWholePictures) {
    std::vector<std::string> pictures;
    const Gif::Frames frames = Gif::Decode(sample);
    ASSERT_TRUE(frames);
    for (const Gif::Frame& frame : *frames) pictures.push_back(Letters(*frame.texture));
    EXPECT_THAT(pictures, ElementsAre("RRR GGG RRR RRR GGG", "RRR GBG RRB RRR GGG", "RRR G.. R.. RRR YYY",
                                      "WRR G.. R.. RRR GGG"));

    // Offset 9 holds the frame's left and top, here moved to 2 and 3. Only one column and two rows
    // still lie inside the picture, and the rest is cut off.
    const Gif::Frames overhanging = Gif::Decode(head + Patched(wholeInterlacedAndKept, 9, {2, 3}) + ";");
    ASSERT_TRUE(overhanging);
    EXPECT_EQ(Letters(*overhanging->at(0).texture), "... ... ... ..R ..G");
}

TEST_F(GifTest, WhatIsCutDamagedOrHugeIsRefused) {
    std::string endless = head;
    // Few bytes make a frame, but a whole picture is kept for it, so the sum over all frames has
    // to be limited too.
    for (int i = 0; i < 20'000; ++i) endless += instantThenUndone;
    std::vector<std::pair<std::string, std::string>> cases = {
        {"<html>404</html>", "begin"},
        {head + ";", "no frames"},
        {Patched(sample, 6, {0, 5}), "size"},
        {Patched(sample, 6, {2100, 2100}), "memory"},  // three frames would fit
        {head + Patched(ownPalette, 13, {60'000, 60'000}) + ";", "memory"},
        {endless + ";", "memory"},
        {head + FromHex("2c000000000100010080000000ffffff0202540100") + ";", "palette"},
    };
    // No proper beginning of the sample may pass, not even the one that lacks just the last byte.
    for (size_t length = 0; length < sample.size(); ++length) cases.emplace_back(sample.substr(0, length), "GIF");
    for (const auto& [bytes, reason] : cases) {
        EXPECT_FALSE(Gif::Decode(bytes)) << bytes.size();
        EXPECT_TRUE(TookOneError(reason)) << bytes.size();
    }
    // Some changes leave a sound file.
    for (size_t place = 0; place + 1 < sample.size(); ++place) {
        const bool refused = !Gif::Decode(Patched(sample, place, {0x01FF}));
        EXPECT_EQ(TakeErrors().size(), refused ? 1u : 0u) << place;
    }
}

TEST_F(GifTest, EachFrameStaysForItsDelayAndAtLeastOneFrame) {
    GifSprite& player = Player();
    player.Play();
    // Play moves to frame 1 at once. Frame 1 stays for four steps, 2 for one, 3 for three and 0
    // for two, which makes a round of ten.
    EXPECT_EQ(Watch(player, 12), "111123330011");

    player.Stop();
    player.Play();
    player.GetObject().SetActive(false);
    // Frame 1 had used two of its four steps, so two are left: Stop with Play right after it
    // neither skips a frame nor starts a second playback. Hiding the object doesn't halt it
    // either.
    EXPECT_EQ(Watch(player, 9), "112333001") << "one playback, at its old pace";
    EXPECT_EQ(AllocationsIn([] { Frames(20, 0.05); }), 0u);

    player.Stop();
    EXPECT_EQ(Watch(player, 6), "111111");
    player.Play();
    // The wait of frame 1 ran out during the stop, so Play goes on to frame 2 at once.
    EXPECT_EQ(Watch(player, 2), "23");
    DestroyNow(&player.GetObject());
    RunFor(1);
}

TEST_F(GifTest, WithoutLoopOrFramesItStopsAtOnce) {
    GifSprite& player = Player();
    player.loop = false;
    // Without loop, one Play moves on by one frame and ends there; after the last frame comes
    // frame 0.
    for (const char* shown : {"11", "22", "33", "00"}) {
        player.Play();
        EXPECT_FALSE(player.Playing());
        EXPECT_EQ(Watch(player, 2), shown);
    }
    player.loop = true;
    player.Play();
    player.Textures->clear();
    RunFor(0.3);
    EXPECT_FALSE(player.Playing());
}

}
