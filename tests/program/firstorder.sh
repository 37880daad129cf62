#!/bin/bash
# firstorder.sh ZARVELLO ZVSWITCH: a new user gets from the first start to an order file, by keys alone.
set -eu
. "$(dirname -- "$0")/windows.sh"

order=$home/Documents/first.zvi

set_defaults() {
    box "select your Site Location" Return
    new_window 'System Defaults'
    local defaults=$window
    write Netherlands
    press alt+c
    input_box 'User Details - Name' 'Ann Tester'
    input_box 'User Details - Company' 'Example Telecom'
    input_box 'User Details - Email' ann@example.com
    back_in $defaults "the system defaults"
    press alt+s Return
    new_window "$usual_title" "the main window"
    main=$window
}

extract() {
    press alt+e
    new_window 'Connection Details'
    local details=$window
    press Tab Tab Down Down Tab # from Modem to Telnet
    write 127.0.0.1
    press Tab
    write $port
    press Tab Tab Return
    input_box 'Open Communications Log File' first.LOG
    back_in $details "the connection details"
    press alt+o

    new_window 'PBX Terminal - *first.LOG'
    local terminal=$window
    press alt+c x
    box "Extraction completed" Return
    back_in $terminal "the terminal"
    press alt+f x
    box "save the Terminal Display?" alt+n
    back_in $main "the main window"
}

load() {
    press alt+l
    new_window 'Load File'
    press Down Return
    box "upgrade to the newest release?" alt+n
    box "upgrade to Rls 3.0?" alt+y
    input_box 'Total Pilot Agents on the system' 2
    box "a Vocalane on slots 4 and 5?" alt+y
    box "an Enhanced Processor Mail?" alt+y
    input_box 'Total Vela 2 IPE Applications' 1
    new_window Zarvello "features that are not supported"
    press Return
}

allocate_and_order() {
    new_window 'Upgrade to QN 6000 Rls 3.0 - *first.LOG'
    local repackaging=$window
    press Tab 2 Tab 1 alt+k # slots for digital and for analogue users
    input_box 'KQ Report' first.zvi
    box "ZVI file saved" Return
    back_in $repackaging "the repackaging window"
    press alt+x
    back_in $main "the main window"
}

# As the order desk reads it: UTF-16, each character changed by the key, a plain line end behind them.
unscrambled_order() {
    local key code plain
    key=$(sed -n 's/^orderfilekey=\([0-9]*\).*/\1/p' "$(dirname -- "$zarvello")/Config/keys.ini")
    plain=$(for code in {0..255}; do printf '\\%03o' $((code ^ key)); done)
    iconv -f UTF-16 -t ISO-8859-1 "$order" | head -c -2 | tr '\000-\377' "$plain"
}

check_order() {
    [ -f "$order" ] || fail "there is no order file"
    unscrambled_order >"$work/order.out"
    local line sum
    for line in $'UserName\tAnn Tester' $'Wired for Digital\t32' $'Wired for Analogue\t16'; do
        grep -qxF "$line"$'\r' "$work/order.out" || fail "the order file lacks the line \"$line\""
    done
    sum=$(head -n -1 "$work/order.out" | od -An -v -tu1 -w1 | awk '{ sum += $1 } END { print sum }')
    [ "$(tail -n 1 "$work/order.out")" = "$sum"$'\r' ] || fail "the order file does not end with its byte sum, $sum"
}

open_screen
start_switch small-older
mkdir "$home"
HOME=$home start Zarvello "$zarvello"

set_defaults
extract
load
allocate_and_order
leave_program
check_order
