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

switch_has_answered() { grep -qs -e '^port ' -e '^Cannot listen' "$work/switch.out"; }

# The connection details take a port of four digits at most; a port that the system picks has five.
# start_switch SAMPLE
start_switch() {
    while :; do
        port=$((2000 + RANDOM % 8000))
        rm -f "$work/switch.out"
        start switch "$zvswitch" "$1" telnet --port $port --start idle
        wait_for "the test switch" switch_has_answered
        grep -q '^Cannot listen.*in use' "$work/switch.out" || return 0
    done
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
