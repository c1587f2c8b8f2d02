#pragma once

#include "engine/core/Json.h"
#include "framework/Game.h"

/** Seasons have episodes, episodes have chapters. Texts that end in "LocKey" are localized. */
namespace game {

struct Season {
    std::string TRN, NameLocKey, SynopsisLocKey;
    std::vector<std::string> EpisodeTRNs;
    /** The root ink source, when the season has a story of its own. Else it is part of the manifest's. */
    std::string InkTRN;
};
BOOST_DESCRIBE_STRUCT(Season, (), (TRN, NameLocKey, SynopsisLocKey, EpisodeTRNs, InkTRN))

struct Episode {
    std::string TRN, NameLocKey, SynopsisLocKey;
    /** Stands in for the synopsis until the episode is released. */
    std::string DraftSynopsisLocKey;
    std::string ThumbnailTRN;
    std::vector<std::string> ChapterTRNs;
    bool Released = false;
};
BOOST_DESCRIBE_STRUCT(Episode, (),
                      (TRN, NameLocKey, SynopsisLocKey, DraftSynopsisLocKey, ThumbnailTRN, ChapterTRNs, Released))

struct Chapter {
    std::string TRN, NameLocKey, SynopsisLocKey;
};
BOOST_DESCRIBE_STRUCT(Chapter, (), (TRN, NameLocKey, SynopsisLocKey))

}  // namespace game
