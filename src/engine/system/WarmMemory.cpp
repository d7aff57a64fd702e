#include "engine/system/WarmMemory.h"

#include <malloc.h>

namespace Engine {

namespace {

// Each as large as a late page of pictures: it fits into the gap that one has left. A stock in one piece would need new
// memory beside all such gaps, and the program would grow with every window.
constexpr int pieceSize = 5440 << 10, pieceCount = 4;
constexpr int stock = pieceCount * pieceSize;

struct Free {
    void operator()(char* block) const { std::free(block); }
};
using Piece = std::unique_ptr<char, Free>;

void KeepWhatIsFreed() {
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 2 * stock);
    mallopt(M_TOP_PAD, stock);
}

void Warm(const Piece& piece) {
    constexpr int systemPage = 4096;
    if (!piece) return;
    for (volatile char *byte = piece.get(), *end = byte + pieceSize; byte < end; byte += systemPage) *byte = 0;
}

}

bool WarmMemory::Refill() {
    static std::once_flag once;
    std::call_once(once, &KeepWhatIsFreed);
    static std::atomic<bool> isBusy = false;
    if (isBusy.exchange(true)) return false;
    // Taken here, since every thread has a heap of its own. Most of it is warm already, unless much was used.
    std::array<Piece, pieceCount> pieces;
    for (Piece& piece : pieces) piece.reset(static_cast<char*>(std::malloc(pieceSize)));
    static std::jthread worker;
    try {
        worker = std::jthread([pieces = std::move(pieces)]() mutable {
            std::ranges::for_each(pieces, &Warm);
            pieces = {};
            isBusy = false;
        });
    } catch (const std::system_error&) {
        // No thread is to be had. The game goes on without the stock, which only saves it a late frame.
        isBusy = false;
    }
    return true;
}

}
