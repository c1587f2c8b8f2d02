#!/usr/bin/env bash
# Two seasons, each a story of its own, on a telephone that dies every 20 seconds; then a chapter of each once more, and the
# way from one to the other that developers take.
# seasons.sh PLAY PICTURES
set -euo pipefail
folder=$(dirname "$0") work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
"$folder/../season/long-show.py" "$work/show" 2 1
for script in seasons seasons-again; do
    "$1" "$folder/scripts/$script.txt" --data "$work/data" --pictures "$2" --content "$work/show/content"
done
"$1" "$folder/scripts/seasons-jump.txt" --development --pictures "$2" --content "$work/show/content"
