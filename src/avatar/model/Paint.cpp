#include "avatar/model/Paint.h"

#include "avatar/model/FindRecord.h"
#include "avatar/model/Paints.h"

namespace game {

namespace {

template <class Member>
const auto& Read(const auto& record, Member read) {
    using Value = std::decay_t<decltype(read(TexturePaint()))>;
    static const Value none;
    return std::visit(
        [&](const auto& paint) -> const Value& {
            if constexpr (std::is_same_v<decltype(paint), const std::monostate&>) {
                return none;
            } else {
                return read(*paint);
            }
        },
        record);
}

}  // namespace

const std::string& Paint::TRN() const {
    return Read(
        record_, [](const auto& paint) -> auto& { return paint.TRN; });
}
const std::string& Paint::IconColor() const {
    return Read(
        record_, [](const auto& paint) -> auto& { return paint.IconColor; });
}
const std::string& Paint::NameLocKey() const {
    return Read(
        record_, [](const auto& paint) -> auto& { return paint.NameLocKey; });
}
const Texts& Paint::Tags() const {
    return Read(
        record_, [](const auto& paint) -> auto& { return paint.Tags; });
}

Paint PaintUtils::GetPaintFromTRN(const std::string& paintTRN, std::string_view painter) {
    Paint paint;
    if (painter == PainterIds::DUMMY || painter == PainterIds::TEXTURE) {
        paint = FindRecord<TexturePaint>(paintTRN);
    } else if (painter == PainterIds::FLOAT_PARAMETERS) {
        paint = FindRecord<FloatParametersPaint>(paintTRN);
    } else if (painter == PainterIds::TEXTURES_FLOAT_PARAMETERS) {
        paint = FindRecord<TexturesFloatParametersPaint>(paintTRN);
    } else {
        Debug::LogError("Tried to get a painter from an invalid name " + std::string(painter), "AvatarPainting");
        return paint;
    }
    if (!paint) {
        Debug::LogWarning("Could not find paint with TRN " + paintTRN + " for painter " + std::string(painter),
                          "AvatarPainting");
    }
    return paint;
}

OrderedMap<std::string, Paint> PaintUtils::GetPaintsFromTRN(const Texts& paintsTRN, std::string_view painter) {
    OrderedMap<std::string, Paint> paints;
    for (const auto& trn : paintsTRN) {
        if (const Paint paint = GetPaintFromTRN(trn, painter)) paints.Set(trn, paint);
    }
    return paints;
}

}  // namespace game
