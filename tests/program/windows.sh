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
