#!/usr/bin/env bash
# Compiles the contracts of the local chains anew; needed only after a change of one.
set -euo pipefail
cd "$(dirname "$0")"

output=$(mktemp -d)
for name in TestDollar TestBoats TestTools L1FeeOracle ZkSync BeaconDeposit BatchDeposit; do
  npx --yes solc@0.8.30 --bin --optimize --output-dir "$output" $name.sol
  printf '{ "bytecode": "0x%s" }\n' "$(cat "$output"/${name}_sol_$name.bin)" > $name.json
done
rm -r "$output"
