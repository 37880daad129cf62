# Shared by run.sh and test.sh: installs what is missing and builds a preset.
# On Debian 12 the packages below are all that the program needs. qt6-base-dev brings Qt's plugins for X11 and printers.

# The tab stops of the reports are set for Arial, whose widths the Liberation fonts have.
packages="g++ cmake ninja-build ccache mold pkg-config qt6-base-dev qt6-serialport-dev
  libsqlcipher-dev libssh-dev libvterm-dev libxlsxwriter-dev zlib1g-dev fonts-dejavu-core fonts-liberation"
tools="c++ cmake ninja pkg-config"

# The tests also work the program on a virtual screen, and check the tables that a script makes.
add_test_packages() {
    packages="$packages xvfb openbox xdotool python3"
    tools="$tools Xvfb openbox xdotool python3"
}

needed() {
    echo "Please see to it that these are installed (names as in Debian 12):
  $packages"
}

missing_packages() {
    for package in $packages; do
        [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || printf '%s ' "$package"
    done
}

missing_tools() {
    for tool in $tools; do
        command -v $tool >/dev/null || printf '%s ' $tool
    done
}

install_packages() {
    if ! command -v apt-get >/dev/null || ! command -v dpkg-query >/dev/null; then
        missing=$(missing_tools)
        [ -n "$missing" ] || return 0
        echo "This system has no apt. Not found: $missing" >&2
        needed >&2
        exit 1
    fi
    missing=$(missing_packages)
    [ -n "$missing" ] || return 0
    as_root=
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || { echo "Please install as root: apt-get install $missing" >&2; exit 1; }
        as_root=sudo
    fi
    echo "Installing $missing"
    { $as_root apt-get update && $as_root env DEBIAN_FRONTEND=noninteractive \
        apt-get install -y --no-install-recommends $missing; } >"$log" 2>&1 \
        || { cat "$log" >&2; echo "Could not install: $missing" >&2; exit 1; }
}

# build PRESET [TARGET]: says nothing unless it fails or takes its time. An update can bring other presets.
build() {
    preset=$1
    [ "build/$preset/build.ninja" -nt CMakePresets.json ] || cmake --preset "$preset" >"$log" 2>&1 \
        || { cat "$log" >&2; echo "The build could not be prepared; see above. $(needed)" >&2; exit 1; }
    cmake --build --preset "$preset" ${2:+--target "$2"} || { echo "The build failed; see above." >&2; exit 1; }
}

# Ninja can't read an apostrophe in a path, and would compile everything each time. It sees a link to this folder.
case $PWD in
*\'*)
    link=${XDG_CACHE_HOME:-$HOME/.cache}/zarvello/$(pwd | cksum | tr -d ' ')
    if [ ! -e "$link" ]; then
        mkdir -p "${link%/*}"
        ln -sfn "$PWD" "$link"
        rm -f build/*/build.ninja # made without the link
    fi
    cd "$link"
    export PWD
    ;;
esac

log=$(mktemp)
trap 'rm -f "$log"' EXIT
