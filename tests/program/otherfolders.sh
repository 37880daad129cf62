#!/bin/bash
# otherfolders.sh PROJECT: how ./run.sh does in folders unlike its maker's. The build itself is played.
set -eu
project=$1
work=$(mktemp -d)
trap 'chmod -R u+w "$work"; rm -rf "$work"' EXIT
folder="$work/Anna's files"
mkdir -p "$folder/scripts" "$work/tools"
cp "$project/run.sh" "$folder"
cp "$project/scripts/build.sh" "$folder/scripts"

# It can't bear another one beside it, nor an apostrophe in the path.
cat >"$work/tools/cmake" <<'END'
#!/bin/sh
set -e
case $PWD in *\'*) exit 1 ;; esac
mkdir building
mkdir -p build/release/bin build/release/data
printf '#!/bin/sh\n' >build/release/data/makedatabase
printf '#!/bin/sh\necho "started with $*"\n' >build/release/bin/Zarvello
chmod +x build/release/*/*
touch build/release/build.ninja
sleep 0.2
rmdir building
END
printf '#!/bin/sh\nprintf installed\n' >"$work/tools/dpkg-query"
printf '#!/bin/sh\n' >"$work/tools/apt-get"
chmod +x "$work"/tools/*
chmod 755 "$work"

as_user=()
# run WORD: the program is given the word.
run() {
    XDG_CACHE_HOME=$work/cache PATH=$work/tools:$PATH QT_QPA_PLATFORM=offscreen "${as_user[@]}" "$folder/run.sh" "$1" \
        >"$work/$1.out" 2>&1
}

# expect WORD TEXT: in what the run with this word has said.
expect() {
    grep -qF "$2" "$work/$1.out" && return
    echo "FAILED: \"$2\" is not in"
    cat "$work/$1.out"
    exit 1
}

run first &
run second || true
wait
expect first "started with first"
expect second "started with second"

# Nobody can keep root from writing.
[ "$(id -u)" != 0 ] || as_user=(setpriv --reuid=65534 --regid=65534 --clear-groups)
chmod -R a-w "$folder"
run guest || true
expect guest "which belongs to $(id -un). Zarvello starts"
expect guest "started with guest"

chmod -R u+w "$folder"
rm "$folder/build/release/bin/Zarvello"
chmod -R a-w "$folder"
run early || true
expect early "which belongs to $(id -un). Its owner has to start ./run.sh first"
