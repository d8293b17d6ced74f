#!/bin/bash
# The viewers cut long lines: every shipped text that they show keeps within its width. Run in the build folder.
viewers="$(dirname "$0")/../orvant/viewers.cpp"
tr -s ' \n' ' ' <"$viewers" | grep -oE '"[a-z0-9_]+\.txt", [0-9]+' | tr -d '",' | {
    while read -r text width; do
        seen="$seen $text"
        LC_ALL=C awk -v width="$width" 'length > width { print FILENAME ":" FNR ": longer than " width; bad = 1 }
            END { exit bad }' "install/$text" || bad=1
    done
    [ "$seen" ] || { echo "no texts found"; exit 1; }
    exit ${bad:-0}
}
