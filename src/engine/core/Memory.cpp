#include "engine/core/Memory.h"

#ifdef __GLIBC__
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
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

/** Of the program and all libraries that are there; one that is just being loaded is not among them. */
std::vector<Range> Code() {
    const auto add = [](dl_phdr_info* file, size_t, void* code) {
        const uintptr_t page = sysconf(_SC_PAGESIZE);
        for (const auto& part : std::span(file->dlpi_phdr, file->dlpi_phnum)) {
            if (part.p_type != PT_LOAD || part.p_flags & PF_W) continue;
            const uintptr_t begin = file->dlpi_addr + part.p_vaddr, end = begin + part.p_memsz;
            static_cast<std::vector<Range>*>(code)->push_back({begin / page * page, (end + page - 1) / page * page});
        }
        return 0;
    };
    std::vector<Range> code;
    dl_iterate_phdr(add, &code);
    return code;
}

void ReturnCode() {
    const std::vector<Range> code = Code();
    std::ifstream mappings("/proc/self/smaps");
    Range mapped{};
    for (std::string line; std::getline(mappings, line);) {
        Range next{};
        if (std::sscanf(line.c_str(), "%lx-%lx ", &next.Begin, &next.End) == 2) {
            mapped = next;
        } else if (line.starts_with("Anonymous:") && line.ends_with(" 0 kB")) {
            // Nobody has changed it, as a debugger or a driver may. So it can be read again from its file.
            const auto holds = [&](Range part) { return part.Begin <= mapped.Begin && mapped.End <= part.End; };
            if (std::none_of(code.begin(), code.end(), holds)) continue;
            madvise(reinterpret_cast<void*>(mapped.Begin), mapped.End - mapped.Begin, MADV_DONTNEED);
        }
    }
}

}  // namespace
#endif

void ReturnFreeMemory() {
#ifdef __GLIBC__
    malloc_trim(0);
    ReturnCode();
#endif
}

}  // namespace engine
