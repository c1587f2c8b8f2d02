#pragma once

#include "avatar/photos/AvatarScreenshot.h"
#include "engine/core/Task.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace game {

/**
 * A picture of the character in one of their outfits, by default in what they wear now. Takes it when there is none
 * yet; none when it cannot be had.
 */
Task<Ref<Sprite>> LoadCharacterPicture(std::string characterTRN, CameraType cameraType, CancellationToken token,
                                       std::string outfitName = {});

/** A picture of the character with a face that feels something: one of the season's EmotesToScreenshot. */
Task<Ref<Sprite>> LoadEmotePicture(std::string characterTRN, std::string emote, CancellationToken token,
                                   std::string outfitName = {});
/** The part of it that CameraType::FaceCloseUp would show. */
Ref<Sprite> CutOutFace(const Ref<Sprite>& emotePicture);

/** TRN of the texture of a character's picture; empty when there is none yet. */
std::string GetCharacterPictureTRN(const std::string& characterTRN, CameraType cameraType, std::string outfitName = {});
std::string GetEmotePictureTRN(const std::string& characterTRN, const std::string& emote, std::string outfitName = {});

/** On an image of a template: shows the character there, and nothing until the picture is there. */
class CharacterPicture : public Component {
  public:
    std::string CharacterTRN;
    /** Stands in for a player who has made nobody yet. */
    std::string StrangerTRN;
    game::CameraType CameraType = game::CameraType::MediumCloseUp;
    /** What they feel; none by default, and then the camera counts. */
    std::string Emote;

    void OnCreate() override;
    Task<> Show(std::string characterTRN);
    /** The same character with another face, as soon as there is a picture of it. */
    Task<> Feel(std::string emote);

  private:
    Task<> Load();
};
BOOST_DESCRIBE_STRUCT(CharacterPicture, (Component), (CharacterTRN, StrangerTRN, CameraType, Emote))

}  // namespace game
