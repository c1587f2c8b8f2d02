#pragma once

#include <memory_resource>
#include <vector>

namespace engine {

/** Inside the engine, on the main thread: memory for what is made anew for each picture. It is kept and used again. */
inline std::pmr::memory_resource& PictureMemory() {
    // Never destroyed, since what is in it may live to the end.
    static auto& memory = *new std::pmr::unsynchronized_pool_resource;
    return memory;
}

template <class T>
struct PictureAllocator {
    using value_type = T;
    PictureAllocator() = default;
    template <class Other>
    PictureAllocator(const PictureAllocator<Other>&) {}

    T* allocate(size_t count) { return static_cast<T*>(PictureMemory().allocate(count * sizeof(T), alignof(T))); }
    void deallocate(T* place, size_t count) { PictureMemory().deallocate(place, count * sizeof(T), alignof(T)); }
    friend bool operator==(const PictureAllocator&, const PictureAllocator&) { return true; }
};
template <class T>
using PictureVector = std::vector<T, PictureAllocator<T>>;

/** Base of classes whose objects `new` puts into PictureMemory. */
struct InPictureMemory {
    static void* operator new(size_t size) { return PictureMemory().allocate(size); }
    static void operator delete(void* place, size_t size) { PictureMemory().deallocate(place, size); }
};

}  // namespace engine
