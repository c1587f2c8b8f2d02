/*
 * Finds fonts through fontconfig and opens them through FreeType. Stack and Emojis describe what
 * is wanted, let State::Sort turn fontconfig's order into candidates, and keep the resulting
 * FontStack; files are opened only when a stack asks through State::Open. Main answers with a
 * single face for a family. Expect adds fonts whose files may not be there yet, together with a
 * function that is told which file was needed. LookAgain drops the stacks but not the faces:
 * references from Stack and Emojis end there, while FontFace pointers hold as long as the library.
 */
#include "engine/text/FontLibrary.h"

#include <fontconfig/fontconfig.h>
#include <unicode/uscript.h>
#include <unicode/utf16.h>

#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/text/FontFace.h"
#include "engine/text/FontStack.h"

namespace engine {
namespace {

struct PatternDeleter {
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};
struct FontSetDeleter {
    void operator()(FcFontSet* fonts) const { FcFontSetDestroy(fonts); }
};
using Pattern = std::unique_ptr<FcPattern, PatternDeleter>;
using FontSet = std::unique_ptr<FcFontSet, FontSetDeleter>;

// Points into the text, so a temporary will do only for the call that it is passed to.
const FcChar8* Bytes(const std::string& text) { return reinterpret_cast<const FcChar8*>(text.c_str()); }

/** fontconfig knows the forms of Chinese by country. */
std::string FontconfigLanguage(const std::string& language) {
    // "en-US" becomes "en". For Chinese, HK is asked before Hant, so "zh-Hant-HK" gives "zh-hk"; a
    // plain "zh" gives "zh-cn".
    const std::string main = language.substr(0, language.find_first_of("-_"));
    if (main != "zh") return main;
    const auto names = [&](const char* part) { return language.find(part) != std::string::npos; };
    return names("HK") ? "zh-hk" : names("Hant") || names("TW") ? "zh-tw" : "zh-cn";
}

}  // namespace

struct FontLibrary::State {
    FcConfig* Config = nullptr;
    FT_Library FreeType = nullptr;
    std::map<std::pair<std::string, int>, std::unique_ptr<FontFace>> Faces;
    std::map<Request, std::unique_ptr<FontStack>> Stacks;
    std::unique_ptr<FontStack> Emojis;
    std::map<std::string, FontFace*> Main;
    std::vector<FontSet> Sorted;
    std::function<void(const std::string&)> Fetch;

    // The faces must be closed before FreeType is, since FT_Done_FreeType destroys those still
    // open and each FontFace would then free its own a second time.
    ~State() {
        Stacks.clear();
        Faces.clear();
        Sorted.clear();
        if (FreeType) FT_Done_FreeType(FreeType);
        if (Config) FcConfigDestroy(Config);
    }

    // A face that opened stays in the map, so its address is stable. A failure leaves a null
    // entry: the next call tries the file again, and tells Fetch again if it still fails.
    FontFace* Open(const std::string& file, int index) {
        auto& face = Faces[{file, index}];
        if (!face) face = FontFace::Open(FreeType, file, index);
        if (!face && Fetch) Fetch(file);
        return face.get();
    }

    std::unique_ptr<FontStack> Sort(Pattern wanted, bool bold, bool italic, bool colored) {
        FcConfigSubstitute(Config, wanted.get(), FcMatchPattern);
        FcDefaultSubstitute(wanted.get());
        FcResult result;
        // Without trimming, fonts that add no new letters stay in the list too.
        FontSet fonts(FcFontSort(Config, wanted.get(), false, nullptr, &result));
        std::vector<FontStack::Candidate> candidates;
        for (int i = 0; fonts && i < fonts->nfont; ++i) {
            FcPattern* font = fonts->fonts[i];
            const auto number = [&](const char* name, int otherwise) {
                int value;
                return FcPatternGetInteger(font, name, 0, &value) == FcResultMatch ? value : otherwise;
            };
            const auto is = [&](const char* name) {
                FcBool value;
                return FcPatternGetBool(font, name, 0, &value) == FcResultMatch && value == FcTrue;
            };
            FcCharSet* letters;
            FcChar8* file;
            // Keeps either colour fonts or the others, never a mix. Only the others have to be
            // scalable, as colour fonts may consist of pictures.
            if (is(FC_COLOR) != colored || is(FC_VARIABLE) || (!colored && !is(FC_SCALABLE)) ||
                FcPatternGetCharSet(font, FC_CHARSET, 0, &letters) != FcResultMatch ||
                FcPatternGetString(font, FC_FILE, 0, &file) != FcResultMatch) {
                continue;
            }
            // The two flags mark a style that was asked for but that the font lacks. When bold is
            // wanted, a regular weight (80) sets the first, a demibold one (180) does not.
            candidates.push_back({letters, reinterpret_cast<const char*>(file), number(FC_INDEX, 0),
                                  bold && number(FC_WEIGHT, FC_WEIGHT_REGULAR) < FC_WEIGHT_DEMIBOLD,
                                  italic && number(FC_SLANT, FC_SLANT_ROMAN) == FC_SLANT_ROMAN});
        }
        // The character sets in the candidates still belong to the patterns in this set, so it is
        // kept until LookAgain drops the stacks.
        Sorted.push_back(std::move(fonts));
        return std::make_unique<FontStack>(std::move(candidates),
                                           [this](const std::string& file, int index) { return Open(file, index); });
    }
};

FontLibrary::FontLibrary(const std::vector<std::filesystem::path>& files) : state_(std::make_unique<State>()) {
    state_->Config = FcInitLoadConfigAndFonts();
    for (const std::filesystem::path& file : files) FcConfigAppFontAddFile(state_->Config, Bytes(file.string()));
    // The order matters: Stack needs the configuration and FreeType, and finding a face for "a"
    // proves that at least one font can be opened.
    if (!state_->Config || FT_Init_FreeType(&state_->FreeType) != 0 ||
        !Stack({"sans-serif", "en", USCRIPT_LATIN}).Find(U"a").Face) {
        throw std::runtime_error("There is no font to write with");
    }
}

FontLibrary::~FontLibrary() = default;

FontStack& FontLibrary::Stack(const Request& request) {
    std::unique_ptr<FontStack>& stack = state_->Stacks[request];
    if (!stack) {
        // Large families have a sister for each script: "Noto Sans Arabic", "Noto Serif Tamil".
        Pattern wanted(FcPatternCreate());
        // fontconfig prefers families in the order they are added: "Noto Sans" with Arabic asks
        // for "Noto Sans Arabic", then "Noto Sans", then "sans-serif".
        const std::string sister = request.Family + " " + uscript_getName(UScriptCode(request.Script));
        for (const std::string& family : {sister, request.Family, std::string("sans-serif")}) {
            FcPatternAddString(wanted.get(), FC_FAMILY, Bytes(family));
        }
        FcPatternAddString(wanted.get(), FC_LANG, Bytes(FontconfigLanguage(request.Language)));
        // Some bold fonts give themselves an ordinary weight; their style's name is right.
        const char* style = request.Bold     ? request.Italic ? "Bold Italic" : "Bold"
                            : request.Italic ? "Italic"
                                             : "Regular";
        FcPatternAddString(wanted.get(), FC_STYLE, Bytes(style));
        FcPatternAddInteger(wanted.get(), FC_WEIGHT, request.Bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
        FcPatternAddInteger(wanted.get(), FC_SLANT, request.Italic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
        stack = state_->Sort(std::move(wanted), request.Bold, request.Italic, false);
        // Signs that many fonts have, such as quotation marks, are to come from the font of the letters around them.
        UErrorCode error = U_ZERO_ERROR;
        char16_t sample[8] = {};
        if (uscript_getSampleString(UScriptCode(request.Script), sample, 8, &error) > 0) {
            // The sample is UTF-16, so a script outside the basic plane needs two units joined to
            // one character.
            stack->PutFirst(U16_IS_LEAD(sample[0]) ? U16_GET_SUPPLEMENTARY(sample[0], sample[1]) : sample[0]);
        }
    }
    return *stack;
}

FontFace& FontLibrary::Main(const std::string& family) {
    FontFace*& main = state_->Main[family];
    if (!main) {
        const Pattern wanted(FcPatternCreate());
        FcPatternAddString(wanted.get(), FC_FAMILY, Bytes(family));
        FcConfigSubstitute(state_->Config, wanted.get(), FcMatchPattern);
        FcDefaultSubstitute(wanted.get());
        FcResult result;
        const Pattern found(FcFontMatch(state_->Config, wanted.get(), &result));
        FcChar8* file;
        int index = 0;
        // The file's name belongs to `found`, which lives until the face is open. If there is no
        // match or the file does not open, the face that writes "a" in the default stack stands
        // in.
        if (found && FcPatternGetString(found.get(), FC_FILE, 0, &file) == FcResultMatch) {
            FcPatternGetInteger(found.get(), FC_INDEX, 0, &index);
            main = state_->Open(reinterpret_cast<const char*>(file), index);
        }
        if (!main) main = Stack({"sans-serif", "en", USCRIPT_LATIN}).Find(U"a").Face;
    }
    return *main;
}

void FontLibrary::Expect(const std::string& descriptions, std::function<void(const std::string&)> fetch) {
    std::istringstream lines(descriptions);
    for (std::string line; std::getline(lines, line);) {
        // Each line is a pattern in fontconfig's text form; lines that cannot be parsed are
        // skipped. The font set takes over the pattern, so it is not freed here. A pattern needs
        // its file and character set to pass the filter in Sort.
        if (FcPattern* const font = FcNameParse(Bytes(line))) {
            FcFontSetAdd(FcConfigGetFonts(state_->Config, FcSetSystem), font);
        }
    }
    state_->Fetch = std::move(fetch);
    LookAgain();
}

void FontLibrary::LookAgain() {
    // The stacks go before the sets, because their candidates point into them.
    state_->Stacks.clear();
    state_->Emojis.reset();
    state_->Sorted.clear();
}

FontStack& FontLibrary::Emojis() {
    if (!state_->Emojis) {
        Pattern wanted(FcPatternCreate());
        FcPatternAddString(wanted.get(), FC_FAMILY, Bytes("emoji"));
        FcPatternAddBool(wanted.get(), FC_COLOR, true);
        state_->Emojis = state_->Sort(std::move(wanted), false, false, true);
    }
    return *state_->Emojis;
}

}  // namespace engine
