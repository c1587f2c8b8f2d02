/*
 * Reads vectors from three JSON shapes through one helper and writes them as lists, which it can
 * read again.
 */
#include "engine/core/Geometry.h"

#include <array>

namespace engine {
namespace {

template <size_t N>
std::array<float, N> ReadNumbers(const json::value& from) {
    // Zero is what remains for parts left out: {"y": 2} gives 0 and 2.
    std::array<float, N> numbers{};
    if (from.is_number()) {
        numbers.fill(FromJson<float>(from));
        return numbers;
    }
    if (from.is_object()) {
        static constexpr std::string_view names = "xyz";
        for (const auto& [name, value] : from.get_object()) {
            // Upper case counts too, so "Y" is place 1. Unknown names give npos, and "z" gives 2,
            // so a Vec2 skips both.
            const size_t place = name.size() == 1 ? names.find(static_cast<char>(std::tolower(name[0]))) : names.npos;
            if (place < N) numbers[place] = FromJson<float>(value);
        }
        return numbers;
    }
    const auto list = FromJson<std::vector<float>>(from);
    // Two numbers are enough for a Vec3, whose z is then 0; a list of one is refused, unlike a
    // bare number.
    if (list.size() > N || list.size() < 2) detail::FailJson(std::to_string(N) + " numbers", from);
    std::copy(list.begin(), list.end(), numbers.begin());
    return numbers;
}

}  // namespace

void JsonForm<Vec2>::Read(const json::value& from, Vec2& into) {
    const auto [x, y] = ReadNumbers<2>(from);
    into = {x, y};
}
void JsonForm<Vec2>::Write(JsonWriter& writer, const Vec2& value) { WriteJson(writer, std::vector{value.X, value.Y}); }

void JsonForm<Vec3>::Read(const json::value& from, Vec3& into) {
    const auto [x, y, z] = ReadNumbers<3>(from);
    into = {x, y, z};
}
void JsonForm<Vec3>::Write(JsonWriter& writer, const Vec3& value) {
    WriteJson(writer, std::vector{value.X, value.Y, value.Z});
}

}  // namespace engine
