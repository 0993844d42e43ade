# shellcheck shell=bash
# Functions for ./run and ./test: they install missing packages and build.

is_debian_12() { (. /etc/os-release && [ "$ID-${VERSION_ID:-}" = debian-12 ]) 2>/dev/null; }

# needed [tests]: prints the packages of the list; those marked "tests" only if they are asked for.
needed() { awk -v mark="${1:-}" '!/^#/ && NF && ($2 == "" || $2 == mark) { print $1 }' tools/packages; }

missing() {
  comm -23 <(needed "$@" | sort) \
    <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' 2>/dev/null | awk '$1 == "installed" { print $2 }' | sort)
}

install_packages() {
  local packages said as_root=()
  is_debian_12 || return 0  # the build tells what is missing elsewhere
  packages=$(missing "$@")
  [ -n "$packages" ] || return 0
  packages=${packages//$'\n'/ }
  if [ "$(id -u)" != 0 ]; then
    if ! command -v sudo >/dev/null; then
      echo "Faltan paquetes. Instálelos como administrador (root) y vuelva a intentarlo:" >&2
      echo "  apt-get install $packages" >&2
      exit 1
    fi
    as_root=(sudo)
  fi
  echo "Instalando: $packages"
  as_root+=(env DEBIAN_FRONTEND=noninteractive apt-get -qq -o DPkg::Lock::Timeout=300)
  # It doesn't matter if `update` can't read a package source, unless a missing package comes from there.
  # $packages must be split into words:
  # shellcheck disable=SC2086
  if ! said=$({ "${as_root[@]}" update; "${as_root[@]}" install --no-install-recommends $packages; } 2>&1); then
    printf '%s\n' "$said" "No se pudieron instalar los paquetes. Revise la conexión a Internet y vuelva a intentarlo." >&2
    exit 1
  fi
}

# CMake and Qt's tools fail if the path contains special characters, as in "R&H". In that case the build
# enters the folder through a link.
enter_by_plain_path() {
  local LC_ALL=C links
  has_signs() { [[ ${1//[\/._-]/} == *[[:punct:]]* ]]; }
  has_signs "$PWD" || return 0
  links=${XDG_CACHE_HOME:-$HOME/.cache}/contabilidad
  if has_signs "$links"; then links=${TMPDIR:-/var/tmp}/contabilidad-$UID; fi
  mkdir -p "$links"
  # The link must lie in a folder of this user:
  [ -O "$links" ] || return 0  # somebody else's may lead anywhere
  links+=/$(cksum <<<"$PWD" | cut -d ' ' -f 1)
  ln -sfn "$PWD" "$links"
  cd "$links" || exit 1
}

# build <preset> [target]
build() (
  mkdir -p build
  # If a file's time lies in the future, the build waits until the clock has reached it. So such files get the
  # current time, except those of other users and those in folders that can't be read.
  find . \( -path './.*' -o -path ./build \) -prune -o -type f -newermt now -exec touch -c {} + 2>/dev/null || true
  enter_by_plain_path
  if ! cmake --preset "$1" >build/configure.log 2>&1; then
    cat build/configure.log >&2
  elif cmake --build --preset "$1" ${2:+--target "$2"}; then
    return
  fi
  if ! is_debian_12; then
    echo "En este sistema instale lo que corresponda a estos paquetes de Debian 12 y vuelva a intentarlo:" >&2
    needed | paste -sd ' ' >&2
  fi
  exit 1
)
