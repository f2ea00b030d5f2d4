#!/usr/bin/env bash
# Sees to the floors of docs/architecture.md: no file includes a header of a higher floor, and only the platform uses Qt
# beyond Qt Core.
set -euo pipefail
cd "$(dirname "$0")/../src"

# Lowest first.
floors="platform base records faces link people chats questions payments calls gui screens shell"

# A file lies where the first line that fits it says.
places='
platform  ^platform/|\.def$
base      ^(Config\.|utils/|shapes/|langs/Lang(Text)?\.h)|^sys/(signals|echo|applicationError|pool|theme|assets)/
base      ^sys/imageManager/(Image(BitmapData|Saves)\.h|LocalAvatars\.)
shell     ^(Main\.|(MobileGui|app)\.cpp|shell/)
screens   ^screens/
gui       ^(gui|sys/softKeyboard)/

faces     ^MobileGui\.h|/(InnerNotificationManager|PicturePreview|NativeExtensionController)\.h|/NotificationVO\.
payments  ^sys/Gift|/PaidBanServerTask\.
people    /(PaidBan(Parts)?|AuthState)\.h
chats     /(FileUploader|ImageUploader|PhotoGaleryManager|SendVoiceToChatAction)\.
questions ^sys/chatManager/typesManagers/
calls     ^data/screenAction/customActions/

records   ^(type|vo|data)/|^sys/(crypter|payments/vo|payments/advancedPayments)/|^sys/auth/.*\.h
faces     ^bridges/
faces     ^sys/(dialogManager|toastMessage|overlays|serviceScreenManager|pointerManager|swiper|tapper|mobileClip|proximity)/
link      ^sys/(php|ws|connectionManager|network|errors|store|sqlite|stat)/
payments  ^sys/(payments|promocodes|touchID|usersManager/paidBan)/
people    ^langs/|^sys/(auth|usersManager|businessListManager|categories|imageManager)/
people    ^sys/(stickerManager|contentProvider|photoGaleryManager|sound|localFiles|settings)/
chats     ^sys/(chatManager|channelsManager|contactsManager|phonebookManager|video)/
questions ^sys/questionsManager/
calls     ^sys/(callManager|notificationManager|nativeExtensionController)/
'

core=$(ls "$(pkg-config --variable=includedir Qt6Core)/QtCore")
export floors places core
grep -rnE '^#include ["<]' --include='*.h' --include='*.cpp' . | awk -F: '
function placeOf(path,  i) {
    if (path in known) return known[path]
    for (i = 1; i <= lines; ++i)
        if (path ~ pattern[i]) return known[path] = floor[i]
    print "src/" path " lies on no floor: see tests/includes.sh"
    bad = 1
    return known[path] = number["shell"]
}
# The code of the platform may use the small helpers of the base, that of records may ask managers; headers may not.
function mayReachUp(path, from, to) {
    if (path !~ /\.cpp$/) return 0
    return from == number["platform"] && to == number["base"] || from == number["records"] && to < number["gui"]
}
BEGIN {
    count = split(ENVIRON["floors"], names, " ")
    for (i = 1; i <= count; ++i) number[names[i]] = i
    count = split(ENVIRON["places"], rows, "\n")
    for (i = 1; i <= count; ++i)
        if (split(rows[i], row, " ") == 2) {
            floor[++lines] = number[row[1]]
            pattern[lines] = row[2]
        }
    count = split(ENVIRON["core"], headers, "\n")
    for (i = 1; i <= count; ++i) isOfCore["<" headers[i] ">"] = 1
}
{
    file = substr($1, 3)
    from = placeOf(file)
    included = $3
    for (i = 4; i <= NF; ++i) included = included ":" $i
    sub(/^#include /, "", included)
    isQt = match(included, /^<Q[^>]*>/)
    if (isQt && from > number["platform"] && !(substr(included, 1, RLENGTH) in isOfCore)) {
        print "src/" file ":" $2 ": " included " belongs to src/platform alone"
        bad = 1
    }
    if (included !~ /^"/) next
    split(included, quoted, "\"")
    to = placeOf(quoted[2])
    if (to > from && !mayReachUp(file, from, to)) {
        print "src/" file ":" $2 ": the floor \"" names[from] "\" includes " quoted[2] " of the higher floor \"" names[to] "\""
        bad = 1
    }
}
END { exit bad }
' >&2
