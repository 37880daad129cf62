#!/bin/sh
# Builds Zarvello, installing what it needs, and starts it with the arguments given here.
set -eu
here=$(CDPATH= cd -- "$(dirname -- "$0")" && pwd)
cd "$here"
. scripts/build.sh

# Qt needs a part of its own for a screen without X.
[ -n "${DISPLAY:-}" ] || [ -z "${WAYLAND_DISPLAY:-}" ] || packages="$packages qt6-wayland"
install_packages
build release Zarvello >&2
rm -f "$log"
if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}${QT_QPA_PLATFORM:-}" ]; then
    echo "Zarvello is built, but there is no screen here: start it in a graphical session." >&2
    exit 1
fi
cd "$OLDPWD"
exec "$here/build/release/bin/Zarvello" "$@"
