# What the tests of the program on a screen have in common. Their arguments are the program and the test switch.

zarvello=$1
zvswitch=$2
. "$(dirname -- "$0")/screen.sh"
home=$work/home # the user's folder
usual_title='Zarvello [0-9]*'

# box WHAT KEY...
box() {
    new_window "$usual_title" "$1"
    press "${@:2}"
}

# input_box TITLE TEXT
input_box() {
    new_window "$1"
    write "$2"
    press Return
}

open_program() {
    seen=" " # it may be given the numbers of earlier windows
    HOME=$home start Zarvello "$zarvello"
    new_window "$usual_title" "the main window"
    main=$window
}

# start_program SITE: with the settings of a user who has been here before.
start_program() {
    local shift site= place
    shift=$(sed -n 's/^siteshift=\([0-9]*\).*/\1/p' "$(dirname -- "$zarvello")/Config/keys.ini")
    for ((place = 0; place < ${#1}; place++)); do
        site+=$(printf "\\x$(printf %x $(($(printf %d "'${1:place:1}") - shift)))")
    done
    rm -rf "$home"
    mkdir -p "$home/.local/share/Zarvello"
    cat >"$home/.local/share/Zarvello/Zarvello.ini" <<INI
[environment]
useremailaddress=ann@example.com
site61=$site
[logfile]
lastfilename=$(dirname -- "$0")/../data/logs/small-later.log
lastfiletype=3
INI
    open_program
}

# start_switch SAMPLE: it is then at $port.
start_switch() {
    start switch "$zvswitch" "$1" telnet --start idle
    wait_for "the test switch" grep -qs '^port ' "$work/switch.out"
    port=$(sed -n 's/^port //p' "$work/switch.out")
}

# From the main window.
leave_program() {
    press alt+x
    new_window 'Exit[?]'
    press alt+y
    wait_for "the program to end" has_ended Zarvello
    wait "${running[Zarvello]}" || fail "the program ended with status $?"
    unset 'running[Zarvello]'
    # Whatever the program has started has its home folder.
    ! grep -lsxzF "HOME=$home" /proc/[0-9]*/environ | grep . || fail "these processes are left"
}
