#!/bin/bash
# No file includes from a room above its own, and only the window layer and the companion programs know Qt.
# Each room is followed by those it may use. All labs are one program: each type has a name of its own there.
cd "$(dirname "$0")/.." || exit 1
find * -path 'build*' -prune -o -name '*.h' -print -o -name '*.cpp' -print | xargs awk -v screens="$(echo labs/*/screen)" '
BEGIN {
    below = "platform/files"
    may[below] = ""
    may["shell/numerics"] = below
    may["constants"] = below = below " shell/numerics"
    may["physics"] = below = below " constants"
    may["sources"] = below = below " physics"
    may["scoring"] = below = below " sources"
    may["platform"] = "platform/files platform/testing"
    may["platform/testing"] = ""
    may["shell"] = "platform platform/files shell/numerics"
    calculation = below " scoring"
    may["labs/shared"] = below = calculation " platform shell"
    lab = below " labs/shared"
    count = split(screens, screen, " ") # the rest of these labs calculates without a window
    for (i = 1; i <= count; ++i) {
        task = substr(screen[i], 1, length(screen[i]) - length("/screen"))
        may[task] = calculation
        may[screen[i]] = lab " " task
    }
    may["companions"] = "platform/files platform/testing"
    may["kruvel"] = may["vemtra"] = "companions platform/files platform/testing"
}
function room(path, part, two) { # the folder that the file stands in, as far as it is a room
    split(path, part, "/")
    two = part[1] "/" part[2]
    if (two "/" part[3] in may) return two "/" part[3]
    return two in may || part[1] == "labs" ? two : part[1]
}
FNR == 1 { here = room(FILENAME); allowed = here in may ? may[here] : here ~ /^labs/ ? lab : "any" }
/^#include (<Q|"platform\/(inside|surface)\.h")/ && here !~ /^(platform(\/testing)?|companions|kruvel|vemtra|tests)$/ {
    print FILENAME ":" FNR ": " here "/ may not use Qt"
    bad = 1
}
allowed != "any" && match($0, /^#include "[^"]*\//) {
    there = room(substr($0, 11))
    if (there != here && there != "tables" && index(" " allowed " ", " " there " ") == 0) {
        print FILENAME ":" FNR ": " here "/ may not use " there "/"
        bad = 1
    }
}
FILENAME ~ /\.h$/ && here !~ /^(kruvel|vemtra|tests)$/ && /^(template <[^>]*> )?(struct|class|enum|enum class) [A-Za-z_0-9]+([^;]*$|.*[{])/ {
    sub(/^template <[^>]*> /, "")
    sub(/alignas\([0-9]*\) /, "")
    name = $2 == "class" ? $3 : $2
    if (name in defined && defined[name] != FILENAME) {
        print FILENAME ":" FNR ": " name " is also the name of a type in " defined[name]
        bad = 1
    }
    defined[name] = FILENAME
}
END { exit bad }'
