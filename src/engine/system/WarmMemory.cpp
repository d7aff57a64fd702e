#include "engine/system/WarmMemory.h"

#include <malloc.h>

namespace Engine {

static constexpr int megabyte = 1 << 20, stock = 24 * megabyte;

static void KeepWhatIsFreed() {
    mallopt(M_MMAP_THRESHOLD, 32 * megabyte);
    mallopt(M_TRIM_THRESHOLD, 2 * stock);
    mallopt(M_TOP_PAD, stock);
}

static void Touch(char* block) {
    constexpr int systemPage = 4096;
    for (volatile char *byte = block, *end = block + stock; byte < end; byte += systemPage) *byte = 0;
}

bool WarmMemory::Refill() {
    static std::once_flag once;
    std::call_once(once, &KeepWhatIsFreed);
    static std::atomic<bool> isBusy = false;
    if (isBusy.exchange(true)) return false;
    // Taken here, since every thread has a heap of its own. Most of it is warm already, unless much was used.
    auto* block = static_cast<char*>(std::malloc(stock));
    static std::jthread worker;
    try {
        worker = std::jthread([block] {
            if (block) Touch(block);
            std::free(block);
            isBusy = false;
        });
    } catch (const std::system_error&) {
        // No thread is to be had. The game goes on without the stock, which only saves it a late frame.
        std::free(block);
        isBusy = false;
    }
    return true;
}

}
