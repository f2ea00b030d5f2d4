#!/usr/bin/env bash
# Sees to the floors of docs/architecture.md: no file includes a header of a higher floor, and only the platform uses Qt
# beyond Qt Core.
set -euo pipefail
cd "$(dirname "$0")/../src"

grep -rnE '^#include ["<]' --include='*.h' --include='*.cpp' . | awk -F: '
function floorOf(path) {
    if (path ~ /^platform\//) return 0
    if (path ~ /\.def$/) return 0 # tables without code
    if (path ~ /^(Config\.h|utils\/|shapes\/|langs\/(Lang(Text)?\.h|texts\.def))/) return 1
    if (path ~ /^sys\/(signals|echo|applicationError|pool|theme|assets)\//) return 1
    if (path ~ /^sys\/imageManager\/Image(BitmapData|Saves)\.h/) return 1
    if (path ~ /^(gui|sys\/softKeyboard)\//) return 3
    if (path ~ /^screens\//) return 4
    if (path ~ /^(Main\.(h|cpp)|(MobileGui|app)\.cpp|shell\/)/) return 5
    return 2
}
BEGIN {
    split("platform base model gui screens shell", names, " ")
    beyondCore = "^<Q(Abstract.*Socket|Audio|Brush|Camera|Clipboard|Color|DesktopServices|Font|Gradient|Gui|HostAddress|Image|"
    beyondCore = beyondCore "Key|Media|Network|Paint|Pen|Picture|Pixmap|Polygon|Raster|Screen|Ssl|Svg|Tcp|Text(Document|Layout|Option)|"
    beyondCore = beyondCore "Transform|tWidgets|Udp|Video|WebSocket|Window)"
}
{
    file = substr($1, 3)
    included = $3
    for (i = 4; i <= NF; ++i) included = included ":" $i
    sub(/^#include /, "", included)
    if (included ~ beyondCore && floorOf(file) > 0) {
        print "src/" file ":" $2 ": " included " belongs to src/platform alone"
        bad = 1
    }
    if (included !~ /^"/) next
    split(included, quoted, "\"")
    if (file ~ /^platform\/.*\.cpp$/ && floorOf(quoted[2]) == 1) next # its code may use the small helpers of the base
    if (floorOf(quoted[2]) > floorOf(file)) {
        print "src/" file ":" $2 ": the floor \"" names[floorOf(file) + 1] "\" includes " quoted[2] \
            " of the higher floor \"" names[floorOf(quoted[2]) + 1] "\""
        bad = 1
    }
}
END { exit bad }
' >&2
