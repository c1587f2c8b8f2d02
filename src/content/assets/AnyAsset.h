#pragma once

#include "engine/core/Assets.h"
#include "framework/files/File.h"

namespace game {

/**
 * How a loaded T is handed out: what the engine owns, such as a Texture or an AudioClip, as a Ref, and everything else,
 * texts and records, as a shared pointer. Either can be none.
 */
template <class T>
using Loaded = std::conditional_t<std::derived_from<T, Asset>, Ref<T>, std::shared_ptr<const T>>;

/** A loaded object of any type. */
class AnyAsset {
  public:
    AnyAsset() = default;
    template <std::derived_from<Asset> T>
    AnyAsset(const Ref<T>& asset) : engineAsset_(asset) {}
    template <class T>
    AnyAsset(std::shared_ptr<T> value) : value_(std::move(value)), type_(typeid(std::remove_const_t<T>)) {}

    /** Whether there is one, and it was not destroyed. */
    explicit operator bool() const { return engineAsset_ || value_; }
    /** None when it has another type. */
    template <class T>
    Loaded<T> As() const {
        if constexpr (std::derived_from<T, Asset>) {
            return dynamic_cast<T*>(engineAsset_.Get());
        } else {
            return type_ == typeid(T) ? std::static_pointer_cast<const T>(value_) : nullptr;
        }
    }
    /** References to what the engine owns read as none from now on. Others keep their texts and records. */
    void Destroy() const { Assets::Destroy(engineAsset_); }

  private:
    Ref<Asset> engineAsset_;
    std::shared_ptr<const void> value_;
    std::type_index type_ = typeid(void);
};

/** The type that a caller wants, for code that does not know it. */
struct AssetType {
    std::type_index Id;
    /** What to ask a protocol for, and what to make of its answer. */
    DataType FileType;
    AnyAsset (*Take)(std::any data);
    bool (*Is)(const AnyAsset& asset);

    template <class T>
    static AssetType Of() {
        using InFile = std::conditional_t<std::derived_from<T, Asset>, Ref<T>, T>;
        return {typeid(T), DataType::Of<InFile>(),
                [](std::any data) {
                    if constexpr (std::derived_from<T, Asset>) {
                        return AnyAsset(std::any_cast<Ref<T>>(data));
                    } else {
                        return AnyAsset(std::make_shared<const T>(std::any_cast<T>(std::move(data))));
                    }
                },
                [](const AnyAsset& asset) { return static_cast<bool>(asset.As<T>()); }};
    }
};

}  // namespace game
