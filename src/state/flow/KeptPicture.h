#pragma once

#include "framework/services/Locator.h"
#include "state/flow/IDependenciesManager.h"

namespace game {

/** A texture that is still seen when the story goes on: it stays in memory until another one takes its place. */
class KeptPicture {
  public:
    KeptPicture() = default;
    KeptPicture(const KeptPicture&) = delete;
    ~KeptPicture() { Keep({}); }

    /** Keeps this texture in place of the one before; none when empty. */
    void Keep(const std::string& textureTRN) {
        const auto manager = Locator::Find<IDependenciesManager>();
        if (textureTRN == trn_ || !manager) return;
        if (!trn_.empty()) manager->RemovePersistentAsset(trn_);
        if (!textureTRN.empty()) manager->MarkDependencyAsPersistent(textureTRN, DependenciesConstants::TEXTURE_TYPE);
        trn_ = textureTRN;
    }

  private:
    std::string trn_;
};

}  // namespace game
