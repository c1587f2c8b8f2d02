#pragma once
#include "engine/core/Task.h"
#include "framework/Game.h"

namespace game {

/**
 * What the game derives from its saved models: in the content's catalogue, people are what this journey has made of
 * them, everybody is made of these, entities know their definitions, and the economy counts by the database. Whoever
 * replaces saved models brings it all up to date here.
 */
struct SavedRecords {
    /** Reads characters and avatars again, as the content has them. Fails before it changes anything. */
    static Task<> ReloadContent(CancellationToken token);
    static void Put();
    static void PutEconomy();
    /** Pictures of the player and the partner in their everyday clothes, whatever they wear now. */
    static Task<> TakePictures(CancellationToken token);
};

}  // namespace game
