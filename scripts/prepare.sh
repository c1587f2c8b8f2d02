# Sourced by ./run, ./test and ./web: installs what is missing, then offers build PRESET TARGET...
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

install_packages() {
    local wanted missing
    wanted=$(grep -v '^#' "$1")
    # shellcheck disable=SC2086
    missing=$(comm -23 <(sort -u <<<"$wanted") \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    echo "Installing:" $missing
    local root=""
    [ "$(id -u)" = 0 ] || root=sudo
    $root apt-get update -qq
    # shellcheck disable=SC2086
    $root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null
}

build() {
    local preset=$1
    shift
    # A copied or renamed checkout brings the build of the folder that it came from.
    grep -qsx "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$preset/CMakeCache.txt" && [ -f "build/$preset/build.ninja" ] ||
        cmake --fresh --preset "$preset" >/dev/null
    # Ninja's own word for "nothing to do" would only be in the way of the game's output.
    cmake --build --preset "$preset" --target "$@" | { grep --line-buffered -v '^ninja: no work to do' || true; }
}

install_packages scripts/packages.txt
