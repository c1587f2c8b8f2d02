#include <gtest/gtest.h>

#include "../Cast.h"
#include "avatar/creator/AvatarCreatorDependenciesManager.h"
#include "avatar/look/Loans.h"

namespace game {
namespace {

TEST(CreatorDependencies, StayWhileSomebodyDressesWithThem) {
    Cast cast(60, 120);
    AvatarCreatorDependenciesManager dependencies;
    const std::string trn = "trn:game:1:asset:characters:body:b";
    auto loans = std::make_unique<Loans>();
    const Ref<Texture> picture = cast.Wait(loans->Borrow({trn})).at(trn);
    dependencies.UnloadAllLoadedDependencies();
    EXPECT_TRUE(picture);
    loans = nullptr;
    EXPECT_FALSE(picture);
}

}  // namespace
}  // namespace game
