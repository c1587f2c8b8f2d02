/*
 * Lends out pictures through one shared Loan for each TRN: borrowers own it together, while the
 * static map just watches it with a weak pointer, so that the end of the last borrower ends the
 * Loan and may unload the picture.
 */
#include "avatar/look/Loans.h"

namespace game {

struct Loans::Loan {
    Loan(std::shared_ptr<IAssetManager> assets, std::string trn)
        : Assets(std::move(assets)), TRN(std::move(trn)), WasThere(Assets->AssetIsLoadedInMemory(TRN)) {}
    ~Loan() {
        if (!WasThere && Assets->AssetIsLoadedInMemory(TRN)) Assets->UnloadAsset(TRN);
    }

    const std::shared_ptr<IAssetManager> Assets;
    const std::string TRN;
    const bool WasThere;

    static std::map<std::string, std::weak_ptr<Loan>>& Open() {
        static std::map<std::string, std::weak_ptr<Loan>> open;
        return open;
    }
};

bool Loans::IsOut(const std::string& trn) {
    const auto open = Loan::Open().find(trn);
    return open != Loan::Open().end() && !open->second.expired();
}

Task<Loans::Textures> Loans::Borrow(std::set<std::string> trns) {
    const auto assets = Locator::Get<IAssetManager>();
    std::vector<Task<Ref<Texture>>> loads;
    for (const auto& trn : trns) {
        auto& open = Loan::Open()[trn];
        std::shared_ptr<Loan> loan = open.lock();
        // Comes before GetAsset, because the Loan notes in its constructor whether the picture is
        // in memory. Made later, it could take a picture that was just fetched for one that had
        // been there, and would not unload it.
        if (!loan) open = loan = std::make_shared<Loan>(assets, trn);
        loans_.push_back(loan);
        loads.push_back(assets->GetAsset<Texture>(trn, {},
                                                  LoadAssetFlags::TryToDownload | LoadAssetFlags::TryToLoad |
                                                      LoadAssetFlags::Safe | LoadAssetFlags::LazyLoad));
    }
    const auto loaded = co_await AwaitAll(std::move(loads));
    Textures textures;
    size_t i = 0;
    for (const auto& trn : trns) textures[trn] = loaded[i++];
    co_return textures;
}

}  // namespace game
