# Sourced by ./play and ./test: the few system libraries that the packages don't bring. Debian-like systems get them installed when that is
# allowed; everybody else is told in one line what to install.
[[ $(dotnet --list-sdks 2>/dev/null) =~ (^|$'\n')10\. ]] || { echo "orrin: install the .NET 10 SDK first (package dotnet-sdk-10.0)" >&2; exit 1; }
if [ "$(uname)" = Linux ]; then
  libraries=$(ldconfig -p 2>/dev/null || /sbin/ldconfig -p 2>/dev/null || true)
  missing=()
  [[ $libraries == *libGL.so.1* ]] || missing+=(libgl1)
  [[ $libraries == *libEGL.so.1* ]] || missing+=(libegl1)
  compgen -G "/usr/lib/*/dri/*_dri.so" >/dev/null || compgen -G "/usr/lib*/dri/*_dri.so" >/dev/null || missing+=(libgl1-mesa-dri)
  # The fonts that the game knows, see FontFiles.cs.
  fonts=$(find /usr/share/fonts /usr/local/share/fonts ~/.fonts ~/.local/share/fonts -name '*.?t?' 2>/dev/null || true)
  [[ $fonts =~ NotoSansCJK-Regular|NotoSansSC-Regular|wqy-(micro|zen)hei ]] || missing+=(fonts-noto-cjk)
  if [ -n "${DISPLAY:-}" ]; then
    for need in X11.so.6=libx11-6 Xext.so.6=libxext6 Xcursor.so.1=libxcursor1 Xi.so.6=libxi6 Xfixes.so.3=libxfixes3 Xrandr.so.2=libxrandr2; do
      [[ $libraries == *lib${need%=*}* ]] || missing+=("${need#*=}")
    done
  fi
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
