/*
 * Draws a look when it is first asked for, or again after its page was emptied, and remembers its
 * place. Find and Solid go through Add, which looks for room with Reserve, empties an idle page at
 * the limit or makes a new one. Pixels change in memory, and the rows touched gather in Changed
 * until Upload hands them over. LastUse, compared with frame_, keeps pages of the current frame
 * from being emptied.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "engine/text/FontFace.h"

namespace engine {
namespace {

// Counts for all atlases together, so that no two share a generation.
int lastGeneration = 0;

}  // namespace

GlyphAtlas::GlyphAtlas(int pageSize, int pageLimit)
    : pageSize_(pageSize), pageLimit_(pageLimit), generation_(++lastGeneration) {}

void GlyphAtlas::Upload(const std::function<void(int, const Page&, Rows)>& upload) {
    for (size_t i = 0; i < pages_.size(); ++i) {
        Packed& page = pages_[i];
        if (page.Changed.Top >= page.Changed.Bottom) continue;
        upload(int(i), page.Content, page.Changed);
        // An empty range, ends swapped: min and max in Add turn it into the rows of the next
        // picture.
        page.Changed = {page.Content.Size, 0};
    }
}

void GlyphAtlas::ForgetUploads() {
    for (Packed& page : pages_) page.Changed = {0, page.Content.Size};
}

const GlyphAtlas::Place& GlyphAtlas::Find(const GlyphLook& look) {
    const auto known = places_.find(look);
    if (known != places_.end()) {
        if (known->second.Page >= 0) Use(known->second.Page);
        return known->second;
    }
    // Add comes before the new entry, because it can empty a page and erase entries of places_.
    const Place place = Add(look.Face->Draw(look));
    return places_[look] = place;
}

const GlyphAtlas::Place& GlyphAtlas::Solid() {
    const auto known = places_.find(GlyphLook());
    if (known != places_.end()) {
        Use(known->second.Page);
        return known->second;
    }
    const Place place = Add({4, 4, 0, 0, false, std::vector<uint8_t>(16, 255)});
    return places_[GlyphLook()] = place;
}

GlyphAtlas::Place GlyphAtlas::Add(const GlyphPicture& picture) {
    Place place{-1, 0, 0, picture.Width, picture.Height, picture.Left, picture.Top};
    if (picture.Pixels.empty()) return place;

    const auto tryPage = [&](size_t i) {
        if (pages_[i].Content.HasColor == picture.HasColor && Reserve(pages_[i], place)) place.Page = int(i);
        return place.Page >= 0;
    };
    for (size_t i = pages_.size(); i-- > 0 && !tryPage(i);) {
    }
    if (place.Page < 0 && int(pages_.size()) >= pageLimit_) {
        std::vector<size_t> idle;
        for (size_t i = 0; i < pages_.size(); ++i) {
            const Page& page = pages_[i].Content;
            const bool isLarge = page.Size > std::max(picture.Width, picture.Height);
            if (pages_[i].LastUse < frame_ && page.HasColor == picture.HasColor && isLarge) idle.push_back(i);
        }
        if (!idle.empty()) {
            const size_t oldest = *std::min_element(
                idle.begin(), idle.end(), [&](size_t a, size_t b) { return pages_[a].LastUse < pages_[b].LastUse; });
            Empty(int(oldest));
            tryPage(oldest);
        }
    }
    if (place.Page < 0) {
        // One pixel more for the gap: a picture 1100 wide needs 1101 and gets a page of 2048 where
        // pageSize_ is 1024.
        const int size = std::max(pageSize_, int(std::bit_ceil(unsigned(std::max(picture.Width, picture.Height) + 1))));
        const size_t bytes = size_t(size) * size * (picture.HasColor ? 4 : 1);
        pages_.push_back({{picture.HasColor, size, std::vector<uint8_t>(bytes)}, {}, {0, size}, frame_});
        tryPage(pages_.size() - 1);
    }

    Packed& page = pages_[place.Page];
    const int pixel = picture.HasColor ? 4 : 1;
    for (int y = 0; y < picture.Height; ++y) {
        std::memcpy(&page.Content.Pixels[(size_t(place.Y + y) * page.Content.Size + place.X) * pixel],
                    &picture.Pixels[size_t(y) * picture.Width * pixel], size_t(picture.Width) * pixel);
    }
    page.Changed = {std::min(page.Changed.Top, place.Y), std::max(page.Changed.Bottom, place.Y + picture.Height)};
    page.LastUse = frame_;
    return place;
}

/** Pictures stand side by side on shelves, a pixel apart, on the lowest shelf that is high enough. */
bool GlyphAtlas::Reserve(Packed& page, Place& place) const {
    const int width = place.Width + 1, height = place.Height + 1, size = page.Content.Size;
    Shelf* best = nullptr;
    for (Shelf& shelf : page.Shelves) {
        // For a height of 21, gap included, shelves from 21 to 33 will do. Higher ones would waste
        // too much room.
        const bool fits = height <= shelf.Height && shelf.Height <= height * 3 / 2 + 2 && shelf.Used + width <= size;
        if (fits && (!best || shelf.Height < best->Height)) best = &shelf;
    }
    if (!best) {
        const int top = page.Shelves.empty() ? 0 : page.Shelves.back().Top + page.Shelves.back().Height;
        // Rounded up to a multiple of 4, so 21 makes a shelf of 24, but no higher than what is
        // left of the page.
        const int rounded = std::min((height + 3) / 4 * 4, size - top);
        if (rounded < height || width > size) return false;
        best = &page.Shelves.emplace_back(Shelf{top, rounded, 0});
    }
    place.X = best->Used;
    place.Y = best->Top;
    best->Used += width;
    return true;
}

void GlyphAtlas::Empty(int page) {
    Packed& emptied = pages_[page];
    // Add writes just a picture's own pixels, so old ones would stay in the gaps between new
    // pictures.
    std::fill(emptied.Content.Pixels.begin(), emptied.Content.Pixels.end(), 0);
    emptied.Shelves.clear();
    emptied.Changed = {0, emptied.Content.Size};
    std::erase_if(places_, [&](const auto& each) { return each.second.Page == page; });
    // Places handed out before may be stale now.
    generation_ = ++lastGeneration;
}

}  // namespace engine
