#!/bin/sh
# Makes the app's sounds; needs sox.
set -e
cd "$(dirname "$0")/../sounds"
bell() { # file, silence at the end, then pairs of start and frequency
    file=$1 silence=$2 parts=
    shift 2
    while [ $# -gt 0 ]; do
        part=$(mktemp --suffix=.wav)
        sox -n -r 16000 -b 16 "$part" synth 0.9 sine "$2" sine "$(($2 * 2))" remix 1v0.8,2v0.2 \
            fade l 0.004 0.9 0.85 pad "$1"
        parts="$parts $part"
        shift 2
    done
    # shellcheck disable=SC2086
    sox -m $parts -b 16 "$file" gain -n -4 pad 0 "$silence"
    # shellcheck disable=SC2086
    rm $parts
}
bell in_call.wav 0.7 0 659 0.16 784 0.32 988 0.48 1319 0.9 659 1.06 784 1.22 988 1.38 1319
bell chatSent.wav 0 0 784 0.09 1175
bell chatRecieve.wav 0 0 1175 0.09 880
sox -n -r 8000 -b 16 out_call.wav synth 1 sine 425 fade t 0.02 1 0.02 gain -12 pad 0 3
