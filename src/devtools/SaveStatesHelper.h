#pragma once

#include "framework/services/Modules.h"

namespace game {

/**
 * The whole saved game as one text, to be put back later or on another device: a JSON object with the text of each
 * model under the name of its type.
 */
struct SaveStatesHelper {
    /** Fails when the beginning of a chapter cannot be read. */
    static Task<std::string> GetSerializedSaveStates(CancellationToken token = {});
    /** Whether all members of the text are saved models. JsonError when it is no object of texts. */
    static bool IsValid(const std::string& textData);
    /**
     * Models that the text leaves out stay as they are. All of it is taken and kept, or, when one model cannot be read,
     * nothing: then it fails.
     */
    static Task<> DeserializerAndApplySaveStates(std::string data, CancellationToken token);
};

}  // namespace game
