#pragma once

#include "engine/ui/Image.h"
#include "framework/models/Subscribable.h"

namespace game {

/**
 * Shows a picture of the content on the image beside it. The image is switched off until the picture is there, and for
 * an empty TRN. The latest Show counts. A picture that cannot be had is tried again; meanwhile its fallback is seen.
 */
class ContentPicture : public Component {
  public:
    std::string TRN;

    /** Done when the picture is seen, or another one is wanted. */
    Task<> Show(std::string trn);
    void OnCreate() override;

  private:
    Task<> ShowLater(std::string trn, CancellationToken token);

    CancellationSource latest_;
    bool isAsked_ = false;
};
BOOST_DESCRIBE_STRUCT(ContentPicture, (Component), (TRN))

/** Shows the picture on any image: `ShowPicture(icon, character.IconTRN).Forget();` */
Task<> ShowPicture(const Ref<Image>& image, std::string trn);
/** The image follows the TRN. */
[[nodiscard]] Connection Bind(const Ref<Image>& image, SubscribableValue<std::string>& trn);

}  // namespace game
