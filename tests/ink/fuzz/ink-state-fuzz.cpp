// Loads whatever comes as a saved state and, if it is one, plays on from it.

#include <cstdint>
#include <cstdlib>
#include <string>

#include "ink/Story.h"

namespace {

constexpr char STORY[] = R"(
LIST Mood = (calm), angry
VAR gold = 3
VAR place = -> hall.north
-> hall
=== hall ===
You enter. {&One|Two} {~a|b|c}
<- crowd(gold, -> hall)
* (ask) [Ask] {price(gold)} coins.
  -> cellar(2) ->
  -> hall
+ {gold > 1} Look[ around] here. # tag
  -> north
= north
~ temp x = price(1) + price(gold)
It is {x}.
-> place
=== crowd(ref purse, -> back) ===
Somebody {Mood} waves.
+ [Wave] ~ purse--
  -> back
=== cellar(depth) ===
~ temp label = "{depth} steps"
Down {label}.
* * [Deeper]
  { depth < 9: -> cellar(depth + 1) -> }
- - ->->
=== function price(n) ===
First line {n}
and a second.
~ Mood++
~ return n * 2
)";

class NoFiles : public ink::IncludeHandler {
    std::string Load(const std::string&) override { return {}; }
};

const ink::Compilation& Compiled() {
    static NoFiles files;
    static const ink::Compilation compilation = ink::Compile(STORY, files);
    return compilation;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    ink::Story story(Compiled().Program);
    story.LimitSteps(2000);
    try {
        story.Load({reinterpret_cast<const char*>(data), size});
    } catch (const ink::Error&) {
        return 0;
    }
    const std::string state = story.Save();
    story.Load(state);
    if (story.Save() != state) std::abort();
    for (int step = 0; step < 20; ++step) {
        try {
            if (story.CanContinue()) {
                story.Continue();
            } else {
                story.Choose(static_cast<int>(size + static_cast<size_t>(step)) % 3);
            }
        } catch (const ink::Error&) {
        }
        static_cast<void>(story.Save());
    }
    return 0;
}
