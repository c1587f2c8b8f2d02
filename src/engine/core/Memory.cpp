#include "engine/core/Memory.h"

#ifdef __GLIBC__
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <bit>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <span>
#include <string>
#include <vector>
#endif

namespace engine {

#ifdef __GLIBC__
namespace {

struct Range {
    uintptr_t Begin, End;
};

/** The parts of mapped files that nobody, be it a debugger or a driver, has changed in memory. */
std::vector<Range> Unchanged() {
    std::vector<Range> unchanged;
    std::ifstream mappings("/proc/self/smaps");
    Range mapped{};
    for (std::string line; std::getline(mappings, line);) {
        Range next{};
        if (std::sscanf(line.c_str(), "%lx-%lx ", &next.Begin, &next.End) == 2) {
            mapped = next;
        } else if (line.starts_with("Anonymous:") && line.ends_with(" 0 kB")) {
            unchanged.push_back(mapped);
        } else if (line.starts_with("Swap:") && !line.ends_with(" 0 kB") && !unchanged.empty() &&
                   unchanged.back().Begin == mapped.Begin) {
            unchanged.pop_back();
        }
    }
    return unchanged;
}

/** Called for each loaded library, while none comes or goes. One that is still being loaded is not among them. */
int ReturnCodeOf(dl_phdr_info* file, size_t, void* unchanged) {
    const uintptr_t page = sysconf(_SC_PAGESIZE);
    for (const auto& part : std::span(file->dlpi_phdr, file->dlpi_phnum)) {
        if (part.p_type != PT_LOAD || part.p_flags & PF_W) continue;
        const uintptr_t begin = (file->dlpi_addr + part.p_vaddr) / page * page;
        const uintptr_t end = (file->dlpi_addr + part.p_vaddr + part.p_memsz + page - 1) / page * page;
        for (const Range& range : *static_cast<std::vector<Range>*>(unchanged)) {
            if (range.Begin < begin || range.End > end) continue;
            madvise(reinterpret_cast<void*>(range.Begin), range.End - range.Begin, MADV_DONTNEED);
        }
    }
    return 0;
}

void ReturnCode() {
    std::vector<Range> unchanged = Unchanged();
    dl_iterate_phdr(ReturnCodeOf, &unchanged);
}

/** How much of code and other mapped files is in memory. */
int MappedMegabytes() {
    std::ifstream statm("/proc/self/statm");
    int64_t size = 0, resident = 0, mapped = 0;
    statm >> size >> resident >> mapped;
    return static_cast<int>(mapped * sysconf(_SC_PAGESIZE) >> 20);
}
std::atomic<int> mappedBefore = 0;
using Clock = std::chrono::steady_clock;
std::atomic<Clock::time_point> returned = Clock::time_point();

/** The part of the heap that a start fills. */
Range startRoom{};

void Advise(const Range& range, int advice) {
    madvise(reinterpret_cast<void*>(range.Begin), range.End - range.Begin, advice);
}

}  // namespace
#endif

void PrepareMemory() {
#ifdef __GLIBC__
    // Memory of freed pictures goes back to the system. By default it is kept, in pieces that fit no other picture.
    mallopt(M_MMAP_THRESHOLD, 256 * 1024);
    // A start fills the heap. The system brings large pages only where the heap has already grown over all of them.
    constexpr int room = 32 << 20;
    mallopt(M_TRIM_THRESHOLD, 2 * room);
    mallopt(M_TOP_PAD, room);
    startRoom.Begin = reinterpret_cast<uintptr_t>(sbrk(0));
    void* volatile growing = malloc(200 * 1024);
    free(growing);
    startRoom.End = reinterpret_cast<uintptr_t>(sbrk(0));
    Advise(startRoom, MADV_HUGEPAGE);
    mallopt(M_TOP_PAD, 128 * 1024);
#endif
}

void ReturnFreeMemory() {
#ifdef __GLIBC__
    // Else the system would sooner or later fill the gaps in large pages again.
    Advise(startRoom, MADV_NOHUGEPAGE);
    // What a frame takes and frees stays for the next one.
    mallopt(M_TRIM_THRESHOLD, 1 << 20);
    malloc_trim(0);
    ReturnCode();
    mappedBefore = MappedMegabytes();
    returned = Clock::now();
#endif
}

bool HasMuchCodeCome() {
#ifdef __GLIBC__
    // The game's own code, which comes back little by little, takes half of it. After a minute, little more will come.
    const int much = Clock::now() - returned.load() > std::chrono::minutes(1) ? 12 : 30;
    return MappedMegabytes() > mappedBefore + much;
#else
    return false;
#endif
}

}  // namespace engine

#if defined(__GLIBC__) && !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer)
// Large blocks are pictures: those of a driver that draws with the processor, of decoders, our own. The system brings
// memory as it is touched, a small page at a time, which can take longer than filling it. So they begin at a large page
// and get as many as they fill. The C library can do that, too, but only if told by a variable before the start.
extern "C" {
/** What would be called without ours. It must come from whoever frees it: tools replace both, not always visibly. */
static void* Next(size_t alignment, size_t size) {
    // What grows from nothing is new. Compilers that see the nothing would call malloc instead.
    void* volatile nothing = nullptr;
    return alignment ? memalign(alignment, size) : realloc(nothing, size);
}

static void* Take(size_t alignment, size_t size) {
    constexpr size_t large = 2 * 1024 * 1024;
    // One that would be almost full counts, too.
    const size_t pages = (size + large / 8) / large;
    if (pages == 0) return Next(alignment, size);
    void* const block = Next(std::max(alignment, large), std::max(size, pages * large));
    if (block != nullptr) madvise(block, pages * large, MADV_HUGEPAGE);
    return block;
}

void* malloc(size_t size) { return Take(0, size); }
int posix_memalign(void** block, size_t alignment, size_t size) {
    if (!std::has_single_bit(alignment) || alignment < sizeof(void*)) return EINVAL;
    void* const found = Take(alignment, size);
    if (found == nullptr) return ENOMEM;
    *block = found;
    return 0;
}
}
#endif
