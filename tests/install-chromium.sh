#!/bin/sh
# The journeys run in a real browser: takes the one that is there, else Debian's.
[ -n "$CHROMIUM" ] || command -v chromium >/dev/null || {
  [ "$(id -u)" = 0 ] && command -v apt-get >/dev/null || { echo "请先安装 Chromium，或用 CHROMIUM=路径 npm test 指定"; exit 1; }
  apt-get update -qq && apt-get install -y -qq chromium fonts-noto-cjk >/dev/null
}
