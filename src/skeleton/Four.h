#pragma once

#include <cstring>

namespace skeleton {

/** Four numbers that the processor handles at once. */
using Four = float __attribute__((vector_size(16)));

inline Four LoadFour(const void* numbers) {
    Four four;
    std::memcpy(&four, numbers, sizeof(four));
    return four;
}
inline void StoreFour(Four four, float* numbers) { std::memcpy(numbers, &four, sizeof(four)); }

}  // namespace skeleton
