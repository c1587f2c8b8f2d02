#!/usr/bin/env bash
# Plays a story of its own in the whole game: play-story.sh PLAY NAME [options of play]
# The story is tests/app/stories/NAME.ink, what the player does tests/app/scripts/NAME.txt; NAME-pad plays the same
# story by another script. The story finds the option --language in LANGUAGE.
set -euo pipefail
play=$1 name=$2
shift 2
folder=$(dirname "$0") data=$(mktemp -d)
trap 'rm -rf "$data"' EXIT
language=$(sed -n 's/.*--language \([^ ]*\).*/\1/p' <<<"$*")
story=$({
    echo 'INCLUDE trn:game:1:asset:story:header'
    echo "CONST LANGUAGE = \"${language:-en}\""
    cat "$folder/stories/${name%-pad}.ink"
} | base64 -w0)
"$play" "$folder/scripts/$name.txt" --data "$data" --platform WebGLPlayer \
    --page "https://example.com/?sceneFile=$story" "$@"
