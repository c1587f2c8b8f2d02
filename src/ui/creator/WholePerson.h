#pragma once

#include <string>

namespace game {

/** Steps back from the mirror: the whole person, dressed, whatever was looked at before. */
class WholePerson {
  public:
    /** `zoomTRN` is the zoom level from which one sees the whole person. */
    void Show(const std::string& zoomTRN);
    /**
     * Goes back to what was seen before, undressed where the open tab wants that. Does nothing without a Show before.
     */
    void GoBack();
    /** GoBack for a view that closes: the person stays dressed. */
    void Leave();

  private:
    std::string zoom_;
    bool wasUndressed_ = false;
};

}  // namespace game
