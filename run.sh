#!/bin/sh
# Builds Zarvello, installing what it needs, and starts it with the arguments given here.
set -eu
here=$(CDPATH= cd -- "$(dirname -- "$0")" && pwd)

# Says so when the user can't build here, as in a folder that an administrator has installed.
unwritable_folder() {
    for folder in "$here/build/release" "$here/build" "$here"; do
        [ -e "$folder" ] || continue
        [ -w "$folder" ] || stat -c 'You cannot write to %n, which belongs to %U.' "$folder"
        return
    done
}

build_program() {
    # Two at once would spoil each other's files. The lock ends with this shell.
    mkdir -p build
    exec 9>build/lock
    flock -n 9 || { echo "Zarvello is being built already. Waiting for that."; flock 9; }

    . scripts/build.sh
    # Qt needs a part of its own for a screen without X.
    [ -n "${DISPLAY:-}" ] || [ -z "${WAYLAND_DISPLAY:-}" ] || packages="$packages qt6-wayland"
    install_packages
    build release makedatabase
    # Told here, a wrong cell isn't lost in what the build says, and nobody waits for the rest of it.
    build/release/data/makedatabase data build/release/bin own \
        || { echo "Please correct this. Zarvello starts when the reference data is sound."; exit 1; }
    build release Zarvello
}

(
    cd "$here"
    unwritable=$(unwritable_folder)
    if [ -z "$unwritable" ]; then
        build_program
    elif [ -x build/release/bin/Zarvello ]; then
        echo "$unwritable Zarvello starts as it was last built there."
    else
        echo "$unwritable Its owner has to start ./run.sh first."
        exit 1
    fi
) >&2
if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}${QT_QPA_PLATFORM:-}" ]; then
    echo "Zarvello is built, but there is no screen here: start it in a graphical session." >&2
    exit 1
fi
exec "$here/build/release/bin/Zarvello" "$@"
