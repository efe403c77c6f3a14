// SPDX-License-Identifier: CC0-1.0
pragma solidity 0.8.30;

/// Tells what a transaction of the local layer-2 chain pays for layer 1. compile.sh turns it into L1FeeOracle.json.
contract L1FeeOracle {
    uint256 private constant SIGNATURE_SIZE = 68;

    /// In 10^-6 wei for a byte; written by the program that starts the chain.
    uint256 private feePerByte;

    /// Takes the unsigned transaction. The chain counts its compressed size by the same line, so it never takes more.
    function getL1Fee(bytes calldata transaction) external view returns (uint256) {
        uint256 size = 836_500 * (transaction.length + SIGNATURE_SIZE);
        size = size > 142_585_600 ? size - 42_585_600 : 100_000_000;
        return (size * feePerByte) / 1e12;
    }
}
