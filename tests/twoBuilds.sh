#!/usr/bin/env bash
# Two builds of one folder take turns.
set -euo pipefail
source "$(dirname "$0")/../.ci/prepare.sh"
cd "$(mktemp -d)"
trap 'rm -r "$PWD"' EXIT

cmake() { mkdir isBuilding && sleep 0.3 && rmdir isBuilding; }
build folder all &
build folder all &
wait -n
wait -n
