#!/bin/bash
# nextcomputer.sh ZARVELLO ZVSWITCH: the screen goes while the program is open. The user goes on at another computer,
# with the same home folder.
set -eu
. "$(dirname -- "$0")/windows.sh"

open_screen
start_program France
kill "${running[Xvfb]}"
unset 'running[Xvfb]' 'running[openbox]'
wait_for "the program to end" has_ended Zarvello
unset 'running[Zarvello]'
rm "$work/managed"

# From line 3 on the lock tells the computer.
sed -i '3,$s/.*/another/' "$home/.local/share/Zarvello/Zarvello.lock"
open_screen
open_program
leave_program
