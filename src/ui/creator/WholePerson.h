#pragma once

#include <string>

namespace game {

/** Steps back from the mirror: the whole person, dressed, whatever was looked at before. */
class WholePerson {
  public:
    /** `zoomTRN` is the zoom level from which one sees the whole person. */
    void Show(const std::string& zoomTRN);
    /** Goes back to what was seen before, dressed as the open tab wants it. Does nothing without a Show before. */
    void GoBack();
    /** GoBack for a view that closes: the person stays dressed. */
    void Leave();

  private:
    std::string zoom_;
    bool isTabOpen_ = false;
};

}  // namespace game
