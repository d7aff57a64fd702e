/*
 * Unpacks a GIF into one full picture for each frame. ReadAll walks the file's records: a graphics
 * extension sets control for the frame that follows, and each frame is painted over the canvas,
 * which carries what earlier ones left. The picture is copied out before the frame's disposal
 * prepares the canvas for the next. A failed check throws, and Decode turns that into one error
 * and null, so a half-read list never gets out.
 */
#include "engine/draw/Gif.h"

#include "engine/system/Log.h"

#include <gif_lib.h>

namespace Engine::Gif {

namespace {

// The file counts rows from the top; so does the canvas, and each frame is turned over as it is handed out.
class Decoder {
public:
    explicit Decoder(std::string_view bytes) : unread(bytes) {
        int error = 0;
        // The library calls Feed already in here, to read the header, so unread must be set by
        // then.
        file.reset(DGifOpen(this, &Feed, &error));
        Require(bool(file), "it doesn't begin like one");
        Require(Bitmap::FitsTexture({file->SWidth, file->SHeight}), "its size fits no texture");
    }

    std::vector<Frame> ReadAll() {
        // The record is checked before it is compared. A file that stops before its terminator
        // fails that check rather than ending the loop.
        for (GifRecordType record; Check(DGifGetRecordType(file.get(), &record)), record != TERMINATE_RECORD_TYPE;) {
            if (record == IMAGE_DESC_RECORD_TYPE) ReadFrame();
            else ReadExtension();
        }
        Require(!frames.empty(), "it has no frames");
        return std::move(frames);
    }

private:
    static constexpr GraphicsControlBlock plainFrame{DISPOSAL_UNSPECIFIED, false, 0, NO_TRANSPARENT_COLOR};
    // A texture costs memory beside its pixels, or a small file could ask for millions of tiny ones.
    static constexpr size_t leastFrameBytes = 4096;

    struct Closer {
        void operator()(GifFileType* file) const { DGifCloseFile(file, nullptr); }
    };

    static int Feed(GifFileType* file, GifByteType* to, int wanted) {
        std::string_view& unread = static_cast<Decoder*>(file->UserData)->unread;
        // At the end of the bytes this gives fewer than wanted, which the library reports as a
        // failed read.
        size_t count = unread.copy(reinterpret_cast<char*>(to), size_t(wanted));
        unread.remove_prefix(count);
        return int(count);
    }

    static void Require(bool holds, const char* otherwise) {
        if (!holds) throw std::runtime_error(otherwise);
    }
    static void Check(int result) { Require(result == GIF_OK, "it is cut or damaged"); }

    void ReadExtension() {
        int kind = 0;
        GifByteType* block = nullptr;
        Check(DGifGetExtension(file.get(), &kind, &block));
        // A block begins with its length, and the data follow. Other kinds are only walked
        // through, since their blocks must be read before the next record can be.
        if (kind == GRAPHICS_EXT_FUNC_CODE && block) Check(DGifExtensionToGCB(block[0], block + 1, &control));
        while (block) Check(DGifGetExtensionNext(file.get(), &block));
    }

    void ReadFrame() {
        Check(DGifGetImageDesc(file.get()));
        const GifImageDesc& part = file->Image;
        Require(part.Width > 0 && part.Height > 0, "a frame is empty");
        // What lies beyond the canvas is dropped, but takes its time to unpack.
        size_t pixels = std::max(size_t(file->SWidth) * file->SHeight, size_t(part.Width) * part.Height);
        // Counted before the frame is unpacked. A frame of 100 by 100 counts 40000 bytes, one of
        // 10 by 10 counts 4096 instead of 400, so no file gets beyond 16384 frames.
        bytesTaken += std::max(pixels * sizeof(Color32), leastFrameBytes);
        Require(bytesTaken <= MostBytes, "its frames would take too much memory");

        if (frames.empty()) canvas = Bitmap({file->SWidth, file->SHeight});
        // Must be taken before painting; the copy is made only for a frame that asks to be undone.
        Bitmap before = control.DisposalMode == DISPOSE_PREVIOUS ? canvas : Bitmap();
        Paint(part);
        // A copy is turned over, as the canvas has to keep its rows from the top for the next
        // frame.
        Bitmap shown = canvas;
        shown.FlipRows();
        // The file counts delays in hundredths of a second: 7 becomes 0.07.
        frames.push_back({Make<Texture>(std::move(shown)), float(control.DelayTime) / 100});

        if (control.DisposalMode == DISPOSE_PREVIOUS) canvas = std::move(before);
        else if (control.DisposalMode == DISPOSE_BACKGROUND) Erase(part);
        // A control block holds for one frame only; without this, the next would inherit its
        // transparency and delay.
        control = plainFrame;
    }

    void Paint(const GifImageDesc& part) {
        struct Pass {
            int first, step;
        };
        // The order in which rows are stored. Ten interlaced rows come as 0, 8, then 4, then 2, 6,
        // then 1, 3, 5, 7, 9.
        static constexpr Pass straight[] = {{0, 1}}, interlaced[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
        const ColorMapObject* palette = part.ColorMap ? part.ColorMap : file->SColorMap;
        Require(palette, "a frame has no palette");

        std::vector<GifPixelType> row(size_t(part.Width));
        for (Pass pass : part.Interlace ? std::span<const Pass>(interlaced) : straight)
            for (int y = pass.first; y < part.Height; y += pass.step) {
                // Each row is read even if none of it lies on the canvas, because the rows are
                // packed as one stream.
                Check(DGifGetLine(file.get(), row.data(), part.Width));
                const GifPixelType* index = row.data();
                for (Color32& pixel : RowOnCanvas(part, y)) PaintPixel(pixel, *index++, *palette);
            }
    }

    void PaintPixel(Color32& pixel, int index, const ColorMapObject& palette) const {
        // Leaves what earlier frames painted. It comes before the palette check, so a transparent
        // index may lie beyond the palette.
        if (index == control.TransparentColor) return;
        Require(index < palette.ColorCount, "a colour is not in its palette");
        const GifColorType& color = palette.Colors[index];
        pixel = {color.Red, color.Green, color.Blue, 255};
    }

    // Clear, whatever background colour the file names: its author has seen it so in every viewer.
    void Erase(const GifImageDesc& part) {
        for (int y = 0; y < part.Height; ++y) std::ranges::fill(RowOnCanvas(part, y), Color32(0, 0, 0, 0));
    }

    // The part of a frame's row that the canvas has: on one 100 wide, a frame 20 wide at 90 keeps
    // 10 pixels. Offsets in a GIF are unsigned, so only the right and lower edges need a check.
    std::span<Color32> RowOnCanvas(const GifImageDesc& part, int y) {
        int width = std::min(part.Width, canvas.size.x - part.Left);
        if (width <= 0 || part.Top + y >= canvas.size.y) return {};
        return {canvas.Row(part.Top + y) + part.Left, size_t(width)};
    }

    std::string_view unread;
    std::unique_ptr<GifFileType, Closer> file;
    GraphicsControlBlock control = plainFrame;  // for the next frame
    Bitmap canvas;
    std::vector<Frame> frames;
    size_t bytesTaken = 0;
};

}

Frames Decode(std::string_view bytes) try {
    return std::make_shared<std::vector<Frame>>(Decoder(bytes).ReadAll());
} catch (const std::runtime_error& failure) {
    Log::Error(Format("A GIF can't be shown: {0}", failure.what()));
    return nullptr;
}

}
