#!/bin/bash
# quickhand.sh ZARVELLO ZVSWITCH [SCENE]: keys and clicks that come faster than the program follows, and a line that
# drops while a question is open. What was meant for a window that has gone, or that waits behind a box, must be lost.
set -eu
. "$(dirname -- "$0")/windows.sh"

# at_once XDOTOOL-COMMAND...: the program finds it all waiting, as on a busy machine or a remote screen.
at_once() {
    kill -STOP "${running[Zarvello]}"
    xdotool "$@"
    kill -CONT "${running[Zarvello]}"
}
keys_at_once() { at_once key --delay 0 "$@"; }

begin_load() {
    press alt+l
    new_window 'Load File'
    press alt+p
    box "upgrade to the newest release?" alt+y
    input_box 'Total Pilot Agents on the system' 1
}

end_load() {
    box "a Vocalane in slot 10?" alt+y
    new_window 'Media Gateway Card'
    press alt+y
    box "a known hardware discrepancy" Return
    input_box 'CLASS Sets' 1
    new_window '*Errors Summary'
    keys_at_once alt+y Return # the second key used to open the connection details
}

repackaging() {
    start_program US
    begin_load
    box "a Vocalane in slot 10?" Escape # stops the load
    back_in $main "the main window"
    begin_load
    end_load
    new_window 'Upgrade to QN 6000 Rls *'
    local repackaging=$window

    # Opened by | title | at once in it
    local opened_by title events
    while IFS='|' read -r opened_by title events; do
        xdotool ${opened_by/WINDOW/$repackaging}
        new_window "$title" "$events"
        at_once ${events/WINDOW/$window}
        back_in $repackaging "the repackaging window"
    done <<'TABLE'
key alt+f d|BayFace Layout|key --delay 0 Escape Escape
key alt+f d|BayFace Layout|mousemove --window WINDOW 833 78 click --repeat 2 --delay 20 1
mousemove --window WINDOW 289 303 click 1| |key --delay 0 Return Return
TABLE
    keys_at_once alt+k alt+x
    new_window 'Zarvello v* - VQT Trunk License'
    press Return
    new_window 'Zarvello v* - IMPORTANT'
    press Return
    new_window '*'
    press Escape
    back_in $repackaging "the repackaging window"
    press alt+x
    back_in $main "the main window"
    leave_program
}

# The warning about a box that is left takes the end of the click that led to it. The click counts all the same.
click_behind_warning() {
    start_program US
    begin_load
    end_load
    new_window 'Upgrade to QN 6000 Rls *'
    local repackaging=$window
    xdotool mousemove --window $repackaging 924 273 click 1 # ACD agents
    write 5
    xdotool mousemove --window $repackaging 842 385 click 1 # the upload file
    new_window 'Zarvello v* - ACD Agents Wired For Allocation'
    press Return
    new_window 'Zarvello v* - VQT Trunk License'
    press Return
    new_window 'Zarvello v* - IMPORTANT'
    press Return
    box "Enter all the required Wired For values first" Return
    back_in $repackaging "the repackaging window"

    press Escape # which never closes it
    xdotool mousemove --window $repackaging 924 273 click 1 mousemove --window $repackaging 1015 385 click 1 # Exit
    new_window 'Zarvello v* - ACD Agents Wired For Allocation'
    press Return
    back_in $main "the main window"
    leave_program
}

# Without a host, and without a line.
connections() {
    start_program France
    press alt+e
    new_window 'Connection Details'
    local details=$window
    xdotool mousemove --window $details 221 147 click 1
    new_window 'Communication Settings'
    keys_at_once alt+c alt+o
    back_in $details "the connection details"
    xdotool mousemove --window $details 23 177 click 1 # telnet
    keys_at_once alt+o alt+c
    box "Please, enter the HostName" Return
    back_in $details "the connection details"
    press alt+c
    back_in $main "the main window"
    leave_program
}

# It has no title.
list_is_shown() { [ "$(xdotool search --onlyvisible --class Zarvello 2>/dev/null | wc -l)" = 3 ]; }

# A list of completions opens and closes while a file name is typed. No letter is lost with it.
file_name() {
    start_program France
    mkdir -p "$home/Documents/roads"
    press alt+e
    new_window 'Connection Details'
    local details=$window
    xdotool mousemove --window $details 300 316 click 1
    new_window 'Open Communications Log File'
    write ro
    wait_for "the list of completions" list_is_shown
    at_once type --delay 0 me.LOG
    press Return
    back_in $details "the connection details"
    [ -e "$home/Documents/rome.LOG" ] || fail "the LOG file has another name: $(ls "$home/Documents")"
    press Escape
    box "the file is empty" Return
    back_in $main "the main window"
    leave_program
}

releases() {
    start_program 'U.K. - JW'
    press alt+u a
    new_window 'Upgrading*'
    local releases=$window
    press Tab 2 1
    keys_at_once alt+c alt+e
    box "select the Release" Return
    back_in $releases "the releases"
    press alt+e
    back_in $main "the main window"
    leave_program
}

# The terminal closes with its line, and everything that belongs to it.
dropped_line() {
    start_switch small-older
    start_program France
    local book=$home/.local/share/Zarvello/ZVFiles/ZVBookmark61.CFG
    printf '"ZV Bookmark 6.1"\r\n9,"damaged"\r\n' >"$book"
    press alt+e
    new_window 'Connection Details'
    press Tab Tab Down Down Tab # telnet
    write 127.0.0.1
    press Tab
    write $port
    press alt+o
    new_window 'PBX Terminal'
    press alt+o a
    new_window "$usual_title" "the address book is damaged"
    kill "${running[switch]}"
    unset 'running[switch]'
    box "save the Terminal Display?" alt+n
    back_in $main "the main window"
    leave_program
}

blank_survey() {
    press Return
    new_window 'Select modules...'
    press 2 alt+o
    new_window 'BayFace Layout'
    survey=$window
}

# superloops KEYS...: one answer for each of the four segments.
superloops() {
    local keys
    xdotool mousemove --window $survey 232 422 click --repeat 2 --delay 20 1
    for keys; do
        new_window 'Superloops per segments' "$keys"
        press $keys
    done
    back_in $survey "the survey"
}

# In a survey that is made by hand every value may be changed.
passing_hand() {
    start_program 'U.K. - JW'
    press alt+l
    new_window 'Load File'
    press ctrl+shift+Tab alt+u Tab Tab Return
    new_window '* - New ZVI'
    local host=$window survey list

    blank_survey
    for list in 119 304 502; do # row, column and tier
        xdotool mousemove --window $survey $list 161 click 4 click 5 click 5
    done
    superloops '4 Return' Return Escape Return
    press Escape
    back_in $host "the typed system, as there is nothing to save"

    blank_survey
    superloops '4 Return' 'BackSpace Return' 'BackSpace Return' 'BackSpace Return'
    press Escape
    new_window Zarvello "save the last changes?"
    press alt+n
    back_in $host "the typed system"
    press alt+c
    back_in $main "the main window"
    leave_program
}

open_screen
for scene in ${3:-repackaging click_behind_warning connections file_name releases dropped_line passing_hand}; do
    echo "== $scene"
    $scene
done
