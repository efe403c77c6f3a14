// SPDX-License-Identifier: CC0-1.0
pragma solidity 0.8.30;

interface Beacon {
    function deposit(bytes calldata, bytes calldata, bytes calldata, bytes32) external payable;
}

/// Pays the staking provider and deposits for several validators at once. compile.sh turns it into BatchDeposit.json.
contract BatchDeposit {
    Beacon private immutable beacon;
    /// For each validator.
    uint256 public immutable fee;

    constructor(address depositContractAddr, uint256 initialFee) {
        beacon = Beacon(depositContractAddr);
        fee = initialFee;
    }

    function batchDeposit(
        bytes calldata pubkeys,
        bytes calldata withdrawalCredentials,
        bytes calldata signatures,
        bytes32[] calldata depositDataRoots
    ) external payable {
        uint256 count = depositDataRoots.length;
        require(count > 0 && count <= 100, "count");
        require(pubkeys.length == count * 48, "pubkeys");
        require(signatures.length == count * 96, "signatures");
        require(msg.value == count * (32 ether + fee), "value");
        for (uint256 i = 0; i < count; i++) {
            beacon.deposit{value: 32 ether}(
                pubkeys[i * 48:(i + 1) * 48],
                withdrawalCredentials,
                signatures[i * 96:(i + 1) * 96],
                depositDataRoots[i]
            );
        }
    }
}
