/*
 * Lays the bones, colours and constraints of a pose out as one row of floats, and puts chosen
 * numbers of such a row back. Read and Write must agree on the order of the three groups, as Write
 * finds the later two by their offsets.
 */
#include "skeleton/Pose.h"

#include <bit>

namespace skeleton {

namespace {

// Treats a record as nothing but floats; bit_cast refuses to compile if the sizes differ.
template <class Record>
using Numbers = std::array<float, sizeof(Record) / sizeof(float)>;

template <class Record>
void ReadRecords(const std::vector<Record>& records, std::vector<float>& numbers) {
    for (const Record& record : records) {
        const auto values = std::bit_cast<Numbers<Record>>(record);
        numbers.insert(numbers.end(), values.begin(), values.end());
    }
}

template <class Record>
void WriteRecords(const float* numbers, const std::uint8_t* chosen, std::vector<Record>& records) {
    for (Record& record : records) {
        auto values = std::bit_cast<Numbers<Record>>(record);
        for (float& value : values) {
            // Numbers that aren't chosen keep the pose's value. Both pointers advance either way,
            // to stay in step with the record.
            value = *chosen ? *numbers : value;
            ++numbers, ++chosen;
        }
        record = std::bit_cast<Record>(values);
    }
}

}  // namespace

std::vector<float> NumberRow::Read(const Pose& pose) const {
    std::vector<float> numbers;
    numbers.reserve(Size);
    ReadRecords(pose.Bones, numbers);
    ReadRecords(pose.Colors, numbers);
    ReadRecords(pose.Constraints, numbers);
    // Brings the row to exactly Size, with zeros for what the pose lacks.
    numbers.resize(Size);
    return numbers;
}

void NumberRow::Write(const std::vector<float>& numbers, const std::vector<std::uint8_t>& chosen, Pose& pose) const {
    WriteRecords(numbers.data(), chosen.data(), pose.Bones);
    WriteRecords(numbers.data() + FirstSlot, chosen.data() + FirstSlot, pose.Colors);
    WriteRecords(numbers.data() + FirstConstraint, chosen.data() + FirstConstraint, pose.Constraints);
}

}  // namespace skeleton
