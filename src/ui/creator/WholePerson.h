#pragma once

#include <string>

namespace game {

/** Steps back from the mirror: the whole person, dressed, whatever was looked at before. */
class WholePerson {
  public:
    /** zoomTRN: from where. */
    void Show(const std::string& zoomTRN);
    /** To what was seen before, undressed where the open tab wants that. Nothing when nobody stepped back. */
    void GoBack();
    /** GoBack for a view that closes: the person stays dressed. */
    void Leave();

  private:
    std::string zoom_;
    bool wasUndressed_ = false;
};

}  // namespace game
