#include "../Cast.h"
using namespace game;
int main(int n, char** a) try {
    Cast cast(1200, 1000);
    std::vector<std::string> names(a + 3, a + n);
    std::vector<std::shared_ptr<IRuntimeAvatar>> all;
    for (size_t i = 0; i < names.size(); ++i) {
        all.push_back(cast.Show(names[i], {(i - (names.size() - 1) / 2.0f) * 3.0f, 0}));
        all.back()->ChangeAnimation(i % 2 ? "embarrassed" : "happy", PlaybackParameters(true, true)).Forget();
    }
    cast.Look({0, 7.6f}, atof(a[2]));
    cast.Run(70);
    WriteFile(a[1], cast.Screen().Capture().ToPng());
} catch (const std::exception& e) { std::fprintf(stderr, "%s\n", e.what()); return 1; }
