#!/usr/bin/env bash
# Compiles the token of the local chains anew; needed only after a change of TestDollar.sol.
set -euo pipefail
cd "$(dirname "$0")"

output=$(mktemp -d)
npx --yes solc@0.8.30 --bin --optimize --output-dir "$output" TestDollar.sol
printf '{ "bytecode": "0x%s" }\n' "$(cat "$output"/*.bin)" > TestDollar.json
rm -r "$output"
