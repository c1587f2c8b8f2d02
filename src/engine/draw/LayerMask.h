#pragma once

#include <cstdint>

#include "engine/core/Json.h"

namespace engine {

/** Some of the layers 0 to 31. In files, a list of their names. */
struct LayerMask {
    uint32_t Bits = ~0u;

    static uint32_t BitOf(int layer) { return 1u << (layer & 31); }
    bool Has(int layer) const { return Bits & BitOf(layer); }
    void Add(int layer) { Bits |= BitOf(layer); }
    void Remove(int layer) { Bits &= ~BitOf(layer); }
    void Toggle(int layer) { Bits ^= BitOf(layer); }
};
template <>
struct JsonForm<LayerMask> {
    static void Read(const json::value& from, LayerMask& into);
};

}  // namespace engine
