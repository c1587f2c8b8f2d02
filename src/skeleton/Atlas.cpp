/*
 * Reads the text that describes pages of packed pictures, and converts positions in a picture to
 * positions on its page. AtlasReader cuts the text into lines, sorts names and properties into
 * pages and regions, and completes missing sizes once all lines are read. Atlas takes over the
 * results and keeps an index sorted by name for Find(). WholeTexture() makes a region without any
 * text, covering a page of its own.
 */
#include "skeleton/Atlas.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <numeric>

#include "json/FileError.h"

namespace skeleton {

namespace {

// The carriage return is among them because lines are cut at the line feed only.
constexpr std::string_view BLANKS = " \t\r";
// Also keeps the numbers small enough to be cast to int.
constexpr float LARGEST_SIZE = 65536;

std::string_view Trim(std::string_view text) {
    const auto first = text.find_first_not_of(BLANKS);
    return first == text.npos ? std::string_view{} : text.substr(first, text.find_last_not_of(BLANKS) - first + 1);
}

/** Reads the lines of an atlas one after the other, each looking at most two lines ahead. */
class AtlasReader {
  public:
    // The lines are views into `text` and the file name is held by reference, so both must outlive
    // the reader.
    AtlasReader(const std::string& file, std::string_view text) : file_(file) {
        // Skips the UTF-8 byte order mark, which would otherwise become part of the first name.
        if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
        while (!text.empty()) {
            const auto end = std::min(text.find('\n'), text.size());
            lines_.push_back(Trim(text.substr(0, end)));
            // The last line may lack its line feed; the limit keeps this from cutting more than
            // there is.
            text.remove_prefix(std::min(end + 1, text.size()));
        }
    }

    // Goes through the lines with two flags. A name opens a page when none is open and otherwise a
    // region; a property belongs to the region if one is open, else to the page.
    void Read(std::span<const PageMaterial> materials) {
        bool pageOpen = false, regionOpen = false;
        for (; at_ < lines_.size(); ++at_) {
            const std::string_view line = lines_[at_];
            if (line.empty()) {
                // After an empty line the next name starts a page.
                pageOpen = regionOpen = false;
            } else if (line.find(':') != line.npos) {
                if (!pageOpen) Fail("a property that belongs to no page or region");
                Split(line);
                regionOpen ? ReadRegionProperty(*Regions.back()) : ReadPageProperty(*Pages.back());
            } else if (!pageOpen || StartsPage()) {
                Pages.push_back(std::make_shared<AtlasPage>());
                Pages.back()->Name = line;
                pageOpen = true;
                regionOpen = false;
            } else {
                Regions.push_back(std::make_shared<AtlasRegion>());
                Regions.back()->Name = line;
                Regions.back()->Page = Pages.back();
                regionOpen = true;
            }
        }
        // Waits until all lines are read, since a size may stand anywhere among the properties.
        // Materials belong to pages by their order in the text; pages beyond the last material get
        // none.
        for (std::size_t i = 0; i < Pages.size(); ++i)
            Complete(*Pages[i], i < materials.size() ? &materials[i] : nullptr);
        for (const auto& region : Regions) Complete(*region);
    }

    std::vector<std::shared_ptr<AtlasPage>> Pages;
    std::vector<std::shared_ptr<AtlasRegion>> Regions;

  private:
    [[noreturn]] void Fail(const std::string& reason) const {
        throw jsontext::FileError(file_, "line " + std::to_string(at_ + 1), reason);
    }

    std::string_view KeyOf(std::size_t line) const {
        if (line >= lines_.size()) return {};
        const auto colon = lines_[line].find(':');
        return colon == std::string_view::npos ? std::string_view{} : Trim(lines_[line].substr(0, colon));
    }
    /** Some writers leave out the empty line before a page. Properties that only a page has give it away. */
    bool StartsPage() const {
        // Pages and regions can both have a size, so that line tells nothing and the one after it
        // decides: a name followed by "size" and "format" is a page, one followed by "size" and
        // "orig" is a region.
        const std::string_view key = KeyOf(KeyOf(at_ + 1) == "size" ? at_ + 2 : at_ + 1);
        return key == "format" || key == "filter" || key == "repeat" || key == "pma";
    }

    // Cuts at the first colon and then at commas. "size: 64, 32" gives the key "size", the values
    // "64" and "32", and two empty ones. Values after the fourth are dropped.
    void Split(std::string_view line) {
        const auto colon = line.find(':');
        key_ = Trim(line.substr(0, colon));
        values_.fill({});
        std::string_view rest = line.substr(colon + 1);
        for (std::string_view& value : values_) {
            const auto comma = std::min(rest.find(','), rest.size());
            value = Trim(rest.substr(0, comma));
            rest.remove_prefix(std::min(comma + 1, rest.size()));
        }
    }

    float Number(int value) const {
        const std::string_view text = values_[value];
        float number = 0;
        const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // The whole value has to be a number: "12px" fails, and so does a missing value.
        if (error != std::errc() || stop != text.data() + text.size()) {
            Fail("'" + std::string(key_) + "' needs a number at place " + std::to_string(value + 1));
        }
        // Written as a negation so that "nan", which compares false with everything, is refused
        // too.
        if (!(std::abs(number) <= LARGEST_SIZE)) Fail("'" + std::string(key_) + "' is out of range");
        return number;
    }
    float Size(int value) const {
        const float size = Number(value);
        if (size < 0) Fail("'" + std::string(key_) + "' is negative");
        return size;
    }

    // Keys that are not listed here are passed over without an error.
    void ReadPageProperty(AtlasPage& page) {
        if (key_ == "size") {
            page.Width = static_cast<int>(Size(0));
            page.Height = static_cast<int>(Size(1));
        } else if (key_ == "filter") {
            page.ShrinkFilter = values_[0];
            page.EnlargeFilter = values_[1];
        } else if (key_ == "repeat") {
            // "x", "y" and "xy" name the directions that repeat; any value without these letters
            // means neither.
            page.RepeatX = values_[0].find('x') != std::string_view::npos;
            page.RepeatY = values_[0].find('y') != std::string_view::npos;
        } else if (key_ == "pma") {
            page.Premultiplied = values_[0] == "true";
        }
    }

    void ReadRegionProperty(AtlasRegion& region) {
        const auto read = [&](int first, float& x, float& y) { x = Number(first), y = Number(first + 1); };
        const auto readSize = [&](int first, float& x, float& y) { x = Size(first), y = Size(first + 1); };
        // Four values in one line, for which other texts use "xy" and "size"; "offsets" likewise
        // joins "offset" and "orig".
        if (key_ == "bounds") {
            read(0, region.X, region.Y);
            readSize(2, region.Width, region.Height);
        } else if (key_ == "xy") {
            read(0, region.X, region.Y);
        } else if (key_ == "size") {
            readSize(0, region.Width, region.Height);
        } else if (key_ == "offsets") {
            read(0, region.BlankLeft, region.BlankBottom);
            readSize(2, region.WholeWidth, region.WholeHeight);
        } else if (key_ == "offset") {
            read(0, region.BlankLeft, region.BlankBottom);
        } else if (key_ == "orig") {
            readSize(0, region.WholeWidth, region.WholeHeight);
        } else if (key_ == "rotate") {
            const float degrees = values_[0] == "true" ? 90 : values_[0] == "false" ? 0 : Number(0);
            // The cast drops the fraction and the next line compares: 180 gives 2 and fits, while
            // 45 gives 0 and fails.
            region.QuarterTurns = static_cast<int>(degrees / 90);
            if (region.QuarterTurns * 90 != degrees || degrees < 0 || degrees > 270)
                Fail("pictures turn by quarters only");
        } else if (key_ == "index") {
            region.Index = static_cast<int>(Number(0));
        }
    }

    // A size from the text wins over that of the picture. The error names the page instead of a
    // line, because reading is over by then.
    void Complete(AtlasPage& page, const PageMaterial* material) const {
        if (material) page.Material = material->Material;
        if (page.Width > 0 && page.Height > 0) return;
        if (!material || material->Width <= 0 || material->Height <= 0) {
            throw jsontext::FileError(file_, "page '" + page.Name + "'",
                                      "neither the text nor a picture gives its size");
        }
        page.Width = material->Width;
        page.Height = material->Height;
    }

    // Without a full whole size the region counts as a picture from which no blank border was cut.
    static void Complete(AtlasRegion& region) {
        if (region.WholeWidth > 0 && region.WholeHeight > 0) return;
        region.WholeWidth = region.Width;
        region.WholeHeight = region.Height;
    }

    const std::string& file_;
    std::vector<std::string_view> lines_;
    std::size_t at_ = 0;
    std::string_view key_;
    std::array<std::string_view, 4> values_;
};

}  // namespace

// Takes a pixel of the upright picture and answers shares of the page's size. Width and Height are
// those before turning: with 30 by 20 and one quarter turn, pixel (10, 5) lies at (5, 30 - 10) =
// (5, 20) from the region's corner.
Point AtlasRegion::OnPage(Point pixel) const {
    Point turned = pixel;
    if (QuarterTurns == 1) turned = {pixel.Y, Width - pixel.X};
    if (QuarterTurns == 2) turned = {Width - pixel.X, Height - pixel.Y};
    if (QuarterTurns == 3) turned = {Height - pixel.Y, pixel.X};
    return {(X + turned.X) / Page->Width, (Y + turned.Y) / Page->Height};
}

Point AtlasRegion::WholeOnPage(Point uv) const {
    // The text gives the border at the bottom, but y counts from the top here. With a whole height
    // of 100, a height of 60 and 10 blank below, 30 are blank above, so uv.Y 0.5 becomes pixel 50
    // - 30 = 20. Positions in the blank border fall outside the region.
    const float blankTop = WholeHeight - Height - BlankBottom;
    return OnPage({uv.X * WholeWidth - BlankLeft, uv.Y * WholeHeight - blankTop});
}

std::shared_ptr<const AtlasRegion> WholeTexture(Material material, int width, int height) {
    auto page = std::make_shared<AtlasPage>();
    // At least 1, as OnPage() divides by the page's size.
    page->Width = std::max(width, 1);
    page->Height = std::max(height, 1);
    page->Material = std::move(material);
    auto region = std::make_shared<AtlasRegion>();
    region->Width = region->WholeWidth = static_cast<float>(page->Width);
    region->Height = region->WholeHeight = static_cast<float>(page->Height);
    // Moved last, because the lines above still read the page.
    region->Page = std::move(page);
    return region;
}

Atlas::Atlas(const std::string& file, std::string_view text, std::span<const PageMaterial> materials) {
    AtlasReader reader(file, text);
    reader.Read(materials);
    pages_.assign(reader.Pages.begin(), reader.Pages.end());
    regions_.assign(reader.Regions.begin(), reader.Regions.end());
    // Holds positions in regions_, which itself stays in the order of the text. Reordering
    // regions_ later would break Find().
    byName_.resize(regions_.size());
    std::iota(byName_.begin(), byName_.end(), 0u);
    // A stable sort keeps regions of the same name in the order of the text, so Find() answers the
    // first of them.
    std::ranges::stable_sort(byName_, {}, [&](std::uint32_t i) -> std::string_view { return regions_[i]->Name; });
}

std::shared_ptr<const AtlasRegion> Atlas::Find(std::string_view name) const {
    const auto nameOf = [&](std::uint32_t i) -> std::string_view { return regions_[i]->Name; };
    const auto found = std::ranges::lower_bound(byName_, name, {}, nameOf);
    // The search stops at the first name that is not smaller, which may be a different one, hence
    // the comparison. An unknown name gives null.
    return found != byName_.end() && nameOf(*found) == name ? regions_[*found] : nullptr;
}

}  // namespace skeleton
