#!/usr/bin/env bash
# Fails when a view imports a module of Qt whose package doesn't come along with the program's own: it would open here and
# on no fresh machine. Called with the folders of Qt's tools and of its modules.
set -euo pipefail
cd "$(dirname "$0")/../.."
folders=$("$1/qmlimportscanner" -rootPath src -importPath "$2" | sed -n "s#.*\"path\": \"\($2/.*\)\",*#\1#p" | sort -u)
[ -n "$folders" ]
listed=$(scripts/packages-to-run)
missing=0
for folder in $folders; do
    package=$(dpkg -S "$folder/qmldir" | cut -d: -f1)
    grep -qx "$package" <<< "$listed" ||
        { echo "scripts/packages-to-run lacks $package, for ${folder#"$2/"}"; missing=1; }
done
exit $missing
