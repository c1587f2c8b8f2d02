#!/usr/bin/env bash
# The same picture in a window as without one, a window that fits a small desktop, and plain words where there can be
# none: window.sh GAME
set -euo pipefail
game=$1
folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
scene=(--stepped --seconds 1 --scene tests/app/gallery.json --data "$folder")
size=(--size 360x640)

"$game" "${scene[@]}" "${size[@]}" --headless --screenshot "$folder/hidden.png"
xvfb-run -a -s "-screen 0 800x800x24" "$game" "${scene[@]}" "${size[@]}" --screenshot "$folder/window.png"
cmp "$folder/hidden.png" "$folder/window.png"

xvfb-run -a -s "-screen 0 1366x768x24" "$game" "${scene[@]}" --screenshot "$folder/small.png"
height=$(od -An -j20 -N4 --endian=big -tu4 "$folder/small.png")
[ "$height" -gt 600 ] && [ "$height" -lt 768 ]

if env -u DISPLAY -u WAYLAND_DISPLAY "$game" --data "$folder" 2>"$folder/log"; then
    echo "The game ran without a display"
    exit 1
fi
[ "$(wc -l <"$folder/log")" = 1 ]
grep -q -- --headless "$folder/log"
