#include "engine/system/WarmMemory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace Engine {

namespace {

using WarmMemory::PieceSize;

struct Free {
    void operator()(char* block) const { std::free(block); }
};
using Piece = std::unique_ptr<char, Free>;

void KeepWhatIsFreed() {
    constexpr int stock = WarmMemory::MostPieces * PieceSize;
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 2 * stock);
    mallopt(M_TOP_PAD, stock);
}

// All that are free, in the order in which the next pictures will get them; new ones only where those are too few.
std::vector<Piece> TakePieces(size_t least) {
    const size_t most = std::max(mallinfo2().fordblks / PieceSize, least);
    std::vector<Piece> pieces;
    while (pieces.size() < most) {
        const void* heapEnd = sbrk(0);
        Piece piece(static_cast<char*>(std::malloc(PieceSize)));
        if (!piece || (pieces.size() >= least && sbrk(0) != heapEnd)) break;
        pieces.push_back(std::move(piece));
    }
    return pieces;
}

void Warm(const Piece& piece) {
    const int systemPage = getpagesize();
    for (volatile char *byte = piece.get(), *end = byte + PieceSize; byte < end; byte += systemPage) *byte = 0;
}

void GiveBack(const Piece& piece) {
    const auto systemPage = size_t(getpagesize());
    const size_t shared = systemPage - reinterpret_cast<uintptr_t>(piece.get()) % systemPage;
    madvise(piece.get() + shared, PieceSize - systemPage, MADV_DONTNEED);
}

}

bool WarmMemory::Keep(int pieceCount) {
    static std::once_flag once;
    std::call_once(once, &KeepWhatIsFreed);
    static std::atomic<bool> isBusy = false;
    if (isBusy.exchange(true)) return false;
    // Taken here, since every thread has a heap of its own. To trim that would keep whoever needs memory waiting, and
    // leave nothing warm for small things.
    static std::vector<Piece> pieces;
    pieces = TakePieces(size_t(pieceCount));
    static std::jthread worker;
    try {
        worker = std::jthread([pieceCount] {
            std::ranges::for_each(pieces | std::views::drop(pieceCount), &GiveBack);
            std::ranges::for_each(pieces | std::views::take(pieceCount), &Warm);
            pieces.clear();
            isBusy = false;
        });
    } catch (const std::system_error&) {
        // No thread is to be had. The game goes on without the stock, which only saves it a late frame.
        pieces.clear();
        isBusy = false;
    }
    return true;
}

}
