#pragma once

#include <variant>

#include "avatar/model/Catalogue.h"

namespace game {

/** A paint record of any kind, or none. */
class Paint {
  public:
    Paint() = default;
    Paint(std::nullptr_t) {}
    template <class Record>
    Paint(std::shared_ptr<Record> record) {
        if (record) record_ = std::shared_ptr<const Record>(std::move(record));
    }

    explicit operator bool() const { return !std::holds_alternative<std::monostate>(record_); }
    /** None when it is of another kind. */
    template <class Record>
    std::shared_ptr<const Record> As() const {
        const auto* const record = std::get_if<std::shared_ptr<const Record>>(&record_);
        return record ? *record : nullptr;
    }

    // These are empty when there is no paint.
    const std::string& TRN() const;
    const std::string& IconColor() const;
    const std::string& NameLocKey() const;
    const Texts& Tags() const;

  private:
    std::variant<std::monostate, std::shared_ptr<const TexturePaint>, std::shared_ptr<const FloatParametersPaint>,
                 std::shared_ptr<const TexturesFloatParametersPaint>>
        record_;
};

}  // namespace game
