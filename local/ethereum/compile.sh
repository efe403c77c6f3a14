#!/usr/bin/env bash
# Compiles the contracts of the local chains anew; needed only after a change of one.
set -euo pipefail
cd "$(dirname "$0")"

output=$(mktemp -d)
for name in TestDollar TestBoats TestTools L1FeeOracle ZkSync BeaconDeposit BatchDeposit; do
  npx --yes solc@0.8.30 --bin --optimize --output-dir "$output" $name.sol
  printf '{ "bytecode": "0x%s" }\n' "$(cat "$output"/${name}_sol_$name.bin)" > $name.json
done

npx --yes solc@0.8.30 --bin --optimize --output-dir "$output" Exchange.sol
separator='{'
for contract in ExchangeToken WrappedEther AllowanceTarget Pool AMMWrapper RFQ ZeroExExchange PMM Quandrel; do
  printf '%s\n  "%s": "0x%s"' "$separator" $contract "$(cat "$output"/Exchange_sol_$contract.bin)"
  separator=','
done > Exchange.json
printf '\n}\n' >> Exchange.json
rm -r "$output"
