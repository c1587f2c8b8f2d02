#include <cstdio>
#include <unistd.h>
#include <boost/json/serialize.hpp>
#include <set>

#include "../Cast.h"
#include "avatar/AvatarRandomizer.h"
#include "avatar/model/Avatar.h"
#include "avatar/model/Paints.h"
#include "avatar/photos/IAvatarScreenshotService.h"
#include "engine/core/Random.h"

using namespace game;

static std::vector<std::string> strings;
static void Collect(const json::value& v, std::vector<json::value*>& all) {
    all.push_back(const_cast<json::value*>(&v));
    if (v.is_object()) for (auto& e : v.as_object()) Collect(e.value(), all);
    if (v.is_array()) for (auto& e : v.as_array()) Collect(e, all);
}
static int Pick(size_t n) { return Random::Between(0, int(n) - 1); }

template <class T>
static bool Damage() {
    const auto catalogue = Locator::Get<IDataManager>();
    const auto& all = catalogue->GetByType<T>();
    if (all.Count() == 0) return false;
    const auto record = all.EntryAt(Pick(all.Count())).second;
    json::value v = ParseJson(ToJson(*record), "x");
    std::vector<json::value*> nodes;
    Collect(v, nodes);
    for (auto* n : nodes) if (n->is_string()) strings.emplace_back(n->as_string());
    json::value& n = *nodes[Pick(nodes.size())];
    if (&n == &v) return false;
    if (n.is_string()) n = Random::Between(0, 2) ? std::string() : strings[Pick(strings.size())];
    else if (n.is_number()) { const double some[] = {0, -1, 1e30, -1e30, 3, 99, 1e-30}; n = n.is_double() ? json::value(some[Pick(7)]) : json::value(std::int64_t(Random::Between(-2, 40))); }
    else if (n.is_array()) { if (Random::Between(0, 1) && !n.as_array().empty()) n.as_array().erase(n.as_array().begin()); else n = json::array(); }
    else if (n.is_object()) { if (Random::Between(0, 1) && !n.as_object().empty()) n.as_object().erase(n.as_object().begin()); else n = json::object(); }
    else if (n.is_bool()) n = !n.as_bool();
    try {
        auto read = std::make_shared<T>(FromJsonText<T>(json::serialize(v), "damaged"));
        read->TRN = record->TRN;
        catalogue->AddOrUpdateData(read);
    } catch (const std::exception&) { return false; }
    return true;
}

int main(int, char** argv) {
    const int from = std::atoi(argv[1]), to = std::atoi(argv[2]);
    std::set<std::string> seen;
    for (int seed = from; seed < to; ++seed) {
        Cast cast(60, 120, 1.0 / 60, {"AvatarScreenshots"});
        Debug::Configure({.LogType = LogType::Exception});
        Random::Seed(seed);
        const auto catalogue = Locator::Get<IDataManager>();
        const auto photos = Locator::Get<IAvatarScreenshotService>();
        const char* const names[] = {"player", "robin", "mira", "tomas", "jun", "oksana", "rafael", "zola"};
        for (int round = 0; round < 25; ++round) {
            for (int i = 0; i < 12; ++i) {
                switch (Random::Between(0, 9)) {
                    case 0: Damage<Avatar>(); break;
                    case 1: Damage<Equipment>(); break;
                    case 2: Damage<EquipmentType>(); break;
                    case 3: Damage<EquipmentSlot>(); break;
                    case 4: Damage<BodyType>(); break;
                    case 5: Damage<TexturesFloatParametersPaint>(); break;
                    case 6: Damage<TexturePaint>(); break;
                    case 7: Damage<MorphTargetDefinition>(); break;
                    case 8: Damage<FloatParametersPaint>(); break;
                    case 9: Damage<EquipmentSet>(); break;
                }
            }
            const std::string name = names[Pick(8)];
            std::string step = "display";
            try {
                const auto task = cast.Avatars->DisplayAvatar(Cast::TRN(name), {}, false, false, true);
                for (int i = 0; !task.IsDone(); ++i) { cast.Run(1); usleep(i > 100 ? 1000 : 0); if (i > 5000) { std::printf("HANG seed %d\n", seed); abort(); } }
                const auto avatar = task.Result();
                if (!avatar) continue;
                const auto pieces = catalogue->GetByType<Equipment>();
                for (int i = 0; i < 6; ++i) {
                    Task<> change;
                    switch (Random::Between(0, 6)) {
                        case 0: step = "equip"; change = avatar->Equip(pieces.EntryAt(Pick(pieces.Count())).second, {}); break;
                        case 1: step = "outfit"; change = avatar->EquipOutfit("Default", {}); break;
                        case 2: step = "random"; change = std::make_shared<AvatarRandomizer>(Locator::Get<RandomizerConfig>())->RandomizeAvatar(avatar, {.AvailableEquipments = pieces}, RandomizeGarmentMode(Random::Between(0, 2)), {}); break;
                        case 3: { step = "set"; const auto& sets = catalogue->GetByType<EquipmentSet>(); change = avatar->EquipSet(sets.EntryAt(Pick(sets.Count())).second, {}); break; }
                        case 4: { step = "parameter"; const auto& paints = catalogue->GetByType<FloatParametersPaint>(); auto p = paints.EntryAt(Pick(paints.Count())).second; change = avatar->PaintParameter(p, p->PainterTRN, {}, true); break; }
                        case 5: { step = "body"; const auto& b = catalogue->GetByType<BodyType>(); change = avatar->ChangeBodyType(b.EntryAt(Pick(b.Count())).second, {}); break; }
                        case 6: { step = "morph"; const auto& m = catalogue->GetByType<MorphTargetDefinition>(); avatar->Morph(*m.EntryAt(Pick(m.Count())).second, 0.7f); break; }
                    }
                    if (i % 2) cast.Wait(change);
                }
                cast.Run(2);
                avatar->AvatarSceneObject()->SetPosition({});
                step = "draw";
                cast.Screen().Capture();
                if (round % 8 == 0) { step = "photo"; cast.Wait(photos->TakeAndSaveScreenshots(avatar->Data(), "Default", true, {})); }
                if (round % 3 == 0) cast.Avatars->DestroyAvatar(Cast::TRN(name));
            } catch (const std::exception& error) {
                if (seen.insert(step + error.what()).second) std::printf("seed %d round %d %s %s: %s\n", seed, round, name.c_str(), step.c_str(), error.what()), std::fflush(stdout);
            }
        }
    }
}
