#pragma once

#include "engine/core/Task.h"
#include "story/playing/RuntimeScene.h"

namespace game {

struct Scene;

/** Whether a scene has the block that tells players to come back later. */
struct SceneComingSoonData {
    std::shared_ptr<const game::Scene> Scene;
    /** Name of the scene's file, as people know it. */
    std::string SceneName;
    bool HasComingSoon = false;
};

/**
 * From ink source to a story that can be played. The root text is a few lines: what it includes, and where to begin.
 *
 *     const std::string text = co_await InkUtils::GetGlobalSceneText(token, {});
 *     co_await InkUtils::LoadGlobalSceneDependencies(text, token);
 *     const auto scene = co_await InkUtils::GetGlobalScene(token, text);
 */
struct InkUtils {
    /** The root text that begins at a knot of these scenes, given by TRN. */
    static std::string CreateGlobalInkStringForKnot(const std::string& startKnot,
                                                    const std::vector<std::string>& inkScenes);
    /** The text itself, or the root text of the whole story when it is blank. */
    static Task<std::string> GetGlobalSceneText(CancellationToken cancellationToken, std::string globalSceneText);
    static Task<std::string> LoadRootText(std::string rootTRN, CancellationToken cancellationToken);
    /** Loads what the text and the header include, in the player's language. Fails when something cannot be had. */
    static Task<> LoadGlobalSceneDependencies(std::string globalInkText, CancellationToken cancellationToken);
    /**
     * Compiles on the pool. When it fails, each error is logged with its file and line, and the story that comes tells
     * the player. None when it was cancelled.
     */
    static Task<std::shared_ptr<RuntimeScene>> GetGlobalScene(CancellationToken cancellationToken,
                                                              std::string globalSceneText);
    /** One file, with what was loaded for it to include. Throws std::runtime_error with the first error. */
    static std::shared_ptr<RuntimeScene> CompileSceneFile(const std::string& text, const std::string& name);
    /** A story of a few lines that tells the player what went wrong. */
    static std::shared_ptr<RuntimeScene> CreateFallbackInkScene(const std::string& error);

    /** The names after INCLUDE, in order. */
    static std::vector<std::string> GetInkIncludeScenes(const std::string& inkText, bool excludeHeader);
    /** The message with paths of ink files in place of the scenes' TRNs. */
    static std::string GetParsedMessage(const std::string& errorMessage);
    /** What the story is at: " (story/chapter-1.ink, line 12)", to stand behind a message. */
    static std::string Where(const ink::Story& story);
    /** A text that a player typed, changed so that nothing in it acts as markup, as a feeling or as a line's end. */
    static std::string PlainText(std::string text);
    /** The text in front of an inline "#uuid=". */
    static std::string StripUUIDTag(const std::string& data);
    /** "story/a-assets.json" for "story/a.json". */
    static std::string GetAssetsPath(std::string path);

    // A block of ink that stands at the beginning of a scene's first knot as long as the story ends there.

    /** Empty when there is none. */
    static std::string GetFirstKnotFromSceneFile(const std::string& sceneFileContent);
    /** Adds the block, unless the scene has it already. */
    static std::string AddComingSoonContent(const std::string& content, const std::string& comingSoonContent);
    static bool HasComingSoonContent(const std::string& content, const std::string& comingSoonContent);
    static std::string RemoveComingSoonContent(const std::string& content, const std::string& comingSoonContent);
    /** Of all scenes that the whole story includes. */
    static Task<std::vector<SceneComingSoonData>> GetSceneComingSoonDataList(std::string comingSoonContent,
                                                                             CancellationToken cancellationToken);
};

}  // namespace game
