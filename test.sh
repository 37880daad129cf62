#!/bin/sh
# Builds everything with the sanitizers, installing what it needs, and runs all tests.
set -eu
cd "$(dirname -- "$0")"
. scripts/build.sh

add_test_packages
install_packages
build check
ctest --preset check -j "$(nproc)" "$@"
