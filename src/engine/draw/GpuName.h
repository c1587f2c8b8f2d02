#pragma once

#include <utility>

namespace engine {

/** The name of something on the GPU, deleted with this. When its display or the GPU's memory went first, it is gone
 * already. */
class GpuName {
  public:
    enum class Kind { Texture, Buffer, VertexArray, Framebuffer, Program };

    GpuName() = default;
    /** Makes one. std::logic_error when there is no display. */
    explicit GpuName(Kind kind);
    GpuName(GpuName&& other) noexcept { *this = std::move(other); }
    GpuName& operator=(GpuName&& other) noexcept {
        std::swap(value_, other.value_);
        std::swap(kind_, other.kind_);
        std::swap(display_, other.display_);
        return *this;
    }
    ~GpuName();

    operator unsigned() const { return value_; }
    /** Whether there was something that is gone, and has to be made anew. */
    bool IsLost() const;

  private:
    unsigned value_ = 0;
    Kind kind_ = Kind::Texture;
    int display_ = 0;
};

}  // namespace engine
