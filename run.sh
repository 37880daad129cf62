#!/bin/sh
# Builds Zarvello, installing what it needs, and starts it with the arguments given here.
set -eu
here=$(CDPATH= cd -- "$(dirname -- "$0")" && pwd)
cd "$here"
. scripts/build.sh

# Qt needs a part of its own for a screen without X.
[ -n "${DISPLAY:-}" ] || [ -z "${WAYLAND_DISPLAY:-}" ] || packages="$packages qt6-wayland"
install_packages
build release makedatabase >&2
# Told here, a wrong cell isn't lost in what the build says, and nobody waits for the rest of it.
build/release/data/makedatabase data build/release/bin own >&2 \
    || { echo "Please correct this. Zarvello starts when the reference data is sound." >&2; exit 1; }
build release Zarvello >&2
rm -f "$log"
if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}${QT_QPA_PLATFORM:-}" ]; then
    echo "Zarvello is built, but there is no screen here: start it in a graphical session." >&2
    exit 1
fi
cd "$OLDPWD"
exec "$here/build/release/bin/Zarvello" "$@"
