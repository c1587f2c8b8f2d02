#!/usr/bin/env bash
# The same picture in a window as without one, and plain words where there can be no window: window.sh GAME
set -euo pipefail
game=$1
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
scene=(--stepped --seconds 1 --scene tests/app/gallery.json --size 360x640 --data "$folder")

"$game" "${scene[@]}" --headless --screenshot "$folder/hidden.png"
xvfb-run -a -s "-screen 0 800x800x24" "$game" "${scene[@]}" --screenshot "$folder/window.png"
cmp "$folder/hidden.png" "$folder/window.png"

if env -u DISPLAY -u WAYLAND_DISPLAY "$game" --data "$folder" 2>"$folder/log"; then
    echo "The game ran without a display"
    exit 1
fi
[ "$(wc -l <"$folder/log")" = 1 ]
grep -q -- --headless "$folder/log"
