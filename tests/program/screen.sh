# A virtual screen with a window manager, and the means to work a program on it by keys. For bash scripts.
# All that is started through it ends with the script, and the folder $work goes, too.

work=$(mktemp -d)
patience=${PATIENCE:-180} # seconds for one step; the machine may be very busy
declare -A running=() # process numbers by name
seen=" " # the windows that have been waited for

end_all() {
    kill "${running[@]}" 2>/dev/null || true
    wait
    rm -rf "$work"
}
trap end_all EXIT

# start NAME COMMAND...: in the background, with its output in $work/NAME.out.
start() {
    "${@:2}" >"$work/$1.out" 2>&1 &
    running[$1]=$!
}

has_ended() { ! kill -0 "${running[$1]}" 2>/dev/null; }

fail() {
    echo "FAILED: $1"
    if [ -n "${DISPLAY:-}" ]; then
        echo "The focus is in: $(xdotool getwindowfocus getwindowname 2>/dev/null)"
        echo "Windows on the screen:"
        xdotool search --onlyvisible --name . getwindowname %@ 2>/dev/null | sed 's/^/    /' || true
    fi
    tail -v -n 60 "$work"/*.out
    exit 1
}

# wait_for WHAT COMMAND...: until the command succeeds.
wait_for() {
    local limit=$((SECONDS + patience)) name
    until "${@:2}"; do
        for name in "${!running[@]}"; do
            ! has_ended "$name" || "${@:2}" || fail "$name has ended while waiting for $1"
        done
        ((SECONDS < limit)) || fail "waited in vain for $1"
        sleep 0.1
    done
}

open_screen() {
    unset DISPLAY WAYLAND_DISPLAY "${!XDG_@}" "${!QT_@}"
    export XDG_RUNTIME_DIR=$work DBUS_SESSION_BUS_ADDRESS=disabled: LC_ALL=C.UTF-8

    # Without -r a key would repeat when a busy machine is slow to release it.
    start Xvfb Xvfb -displayfd 3 -screen 0 1366x768x24 -nolisten tcp -noreset -r 3>"$work/display"
    wait_for "the screen" test -s "$work/display"
    export DISPLAY=:$(<"$work/display")
    HOME=$work start openbox openbox --sm-disable --startup "touch $work/managed"
    wait_for "the window manager" test -e "$work/managed"
}

focus_is_in() { [ "$(xdotool getwindowfocus 2>/dev/null)" = "$1" ]; }

focus_is_in_new() {
    window=$(xdotool getwindowfocus 2>/dev/null) && [[ $seen != *" $window "* ]] \
        && [[ $(xdotool getwindowname "$window" 2>/dev/null) == $1 ]]
}

# new_window PATTERN [WHAT]: waits until a window with such a title, and which has not been waited for before, has the
# focus. Its number is then in $window.
new_window() {
    wait_for "a new window \"$1\"${2:+ ($2)}" focus_is_in_new "$1"
    seen+="$window "
    echo "${SECONDS}s: $1${2:+ ($2)}"
}

# back_in NUMBER WHAT
back_in() { wait_for "the focus to return to $2" focus_is_in "$1"; }

press() { xdotool key "$@"; }
write() { xdotool type -- "$1"; }
