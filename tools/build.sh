# For ./play, ./test, ./bench and what lies in tools/: installs what is missing and builds. Used by
# `source tools/build.sh` from the project's folder.

packages=(
  clang-19 libclang-rt-19-dev g++ cmake ninja-build ccache mold pkg-config  # to build
  libsdl2-dev libepoxy-dev libpng-dev libfreetype-dev libopenal-dev  # window, drawing, pictures, letters, sound
  libegl1 libgl1-mesa-dri                                           # drawing without a graphics card
  libbullet-dev librecast-dev libmeshoptimizer-dev                  # physics, ways, simpler models
  libfmt-dev nlohmann-json3-dev                                     # texts and data
  libcurl4-openssl-dev libwebsockets-dev ca-certificates            # network
  libgtest-dev libgmock-dev                                         # tests
  fonts-inter fonts-comfortaa
)

install_missing() {
  command -v dpkg-query >/dev/null || { echo "This is no Debian system; make sure that you have: ${packages[*]}"; return; }
  local installed missing=()
  installed=" $(dpkg-query -W -f='${db:Status-Status}:${Package} ' "${packages[@]}" 2>/dev/null) "
  for package in "${packages[@]}"; do
    [[ $installed == *" installed:$package "* ]] || missing+=("$package")
  done
  [ ${#missing[@]} -gt 0 ] || return 0
  echo "Installing the Debian packages that are missing: ${missing[*]}"
  local root=()
  if [ "$(id -u)" != 0 ]; then
    command -v sudo >/dev/null || { echo "That needs root: run  apt-get install ${missing[*]}"; exit 1; }
    root=(sudo)
  fi
  "${root[@]}" apt-get update -q &&
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends "${missing[@]}" ||
    { echo "The packages could not be installed."; exit 1; }
}

# JOBS=2 ./test leaves the other cores to others.
jobs=${JOBS:-$(nproc)}

case $0 in /*) script=$0 ;; *) script=${OLDPWD:-$PWD}/$0 ;; esac  # whoever called it may have stood elsewhere

# The first lines of the script are its help.
usage() { sed -n '2,/^[^#]/s/^# \{0,1\}//p' "$script"; }
wrong() {
  printf '%s\n' "$1" "" >&2
  usage >&2
  exit 2
}

# Is this build folder made by today's presets and packages, and are its precompiled headers still there?
is_configured() {
  local list=$1/precompiled.txt file
  [ -f "$1/build.ninja" ] && [ -f "$list" ] && cmp -s CMakePresets.json "$1/presets.used" || return 1
  [ /var/lib/dpkg/status -nt "$list" ] && return 1
  while read -r file; do [ -s "$file" ] && [ ! "$file" -nt "$list" ] || return 1; done <"$list"
}

# build PRESET TARGET...: the programs are then in build/PRESET
build() {
  local preset=$1 output
  shift
  install_missing
  if ! is_configured "build/$preset"; then
    cmp -s CMakePresets.json "build/$preset/presets.used" || rm -f "build/$preset/CMakeCache.txt"
    output=$(cmake --preset "$preset" 2>&1) || { echo "$output"; exit 1; }
    cp CMakePresets.json "build/$preset/presets.used"
  fi
  echo "Building (build/$preset) ..."
  # With large pages the compiler needs a third less time.
  GLIBC_TUNABLES=${GLIBC_TUNABLES:-glibc.malloc.hugetlb=1} ninja -C "build/$preset" -j "$jobs" "$@" || { echo "The build has failed."; exit 1; }
}
