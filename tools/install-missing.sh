# Sourced by ./play and ./test: the few system libraries that the packages don't bring. Debian-like systems get them installed when that is
# allowed; everybody else is told in one line what to install.
command -v dotnet >/dev/null || { echo "orrin: install the .NET 10 SDK first (package dotnet-sdk-10.0)" >&2; exit 1; }
if [ "$(uname)" = Linux ]; then
  libraries=$(ldconfig -p 2>/dev/null || /sbin/ldconfig -p)
  missing=()
  [[ $libraries == *libGL.so.1* ]] || missing+=(libgl1)
  [[ $libraries == *libEGL.so.1* ]] || missing+=(libegl1)
  compgen -G "/usr/lib/*/dri/*_dri.so" >/dev/null || compgen -G "/usr/lib*/dri/*_dri.so" >/dev/null || missing+=(libgl1-mesa-dri)
  fc-list ':lang=zh' 2>/dev/null | grep -q . || compgen -G "/usr/share/fonts/*/*/*CJK*" >/dev/null || missing+=(fonts-noto-cjk)
  if [ ${#missing[@]} -gt 0 ]; then
    if command -v apt-get >/dev/null && [ "$(id -u)" = 0 ]; then
      echo "orrin: installing ${missing[*]}" >&2
      { apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"; } >/dev/null 2>&1 ||
        echo "orrin: could not install ${missing[*]}; please install them by hand" >&2
    else
      echo "orrin: please install ${missing[*]} (Debian names), or pictures and Chinese texts may be missing" >&2
    fi
  fi
fi
