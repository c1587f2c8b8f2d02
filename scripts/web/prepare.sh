# Sourced by ./web after scripts/prepare.sh: says where the web compiler and the libraries for it are, and offers
# get_web_tools, which brings them there. That takes minutes, but only once for all copies of the project, until one of
# these recipes changes.
install_packages scripts/web/packages.txt

ALL_WEB_TOOLS=${XDG_CACHE_HOME:-$HOME/.cache}/web-tools
export WEB_TOOLS=$ALL_WEB_TOOLS/$(cat scripts/web/{get-toolchain,build-libraries,compile,libraries.cmake} | sha1sum | cut -c1-12)
export WEB_SYSROOT=$WEB_TOOLS/tools/usr/share/emscripten/cache/sysroot EM_CONFIG=$WEB_TOOLS/emscripten.cfg
export PATH=$WEB_TOOLS/tools/usr/share/emscripten:$PATH
# What older tools have begun cannot go on with these.
grep -qsF "=$WEB_TOOLS/libraries" build/web/CMakeCache.txt || rm -f build/web/CMakeCache.txt

get_web_tools() {
    mkdir -p "$ALL_WEB_TOOLS"
    (
        flock 9
        if [ ! -f "$WEB_TOOLS/ready" ]; then
            [ -f "$EM_CONFIG" ] || { echo "Getting the web compiler" && scripts/web/get-toolchain "$WEB_TOOLS"; }
            echo "Building the libraries for the web"
            scripts/web/build-libraries "$WEB_TOOLS/source" "$WEB_TOOLS/libraries"
            rm -rf "$WEB_TOOLS/source"
        fi
        touch "$WEB_TOOLS/ready"
        # Those of older recipes that nobody has used for a month.
        find "$ALL_WEB_TOOLS" -mindepth 2 -maxdepth 2 -name ready -mtime +30 -printf '%h\0' | xargs -0 -r rm -rf
    ) 9>"$ALL_WEB_TOOLS/lock"
}
