// SPDX-License-Identifier: CC0-1.0
pragma solidity 0.8.30;

/// Takes the deposits for validators of the local chains. compile.sh turns it into BeaconDeposit.json.
contract BeaconDeposit {
    event DepositEvent(bytes pubkey, bytes withdrawalCredentials, uint256 amount, bytes signature);

    function deposit(
        bytes calldata pubkey,
        bytes calldata withdrawalCredentials,
        bytes calldata signature,
        bytes32 depositDataRoot
    ) external payable {
        require(pubkey.length == 48, "pubkey");
        require(withdrawalCredentials.length == 32, "credentials");
        require(signature.length == 96, "signature");
        require(msg.value >= 1 ether, "value");
        require(msg.value % 1 gwei == 0, "gwei");

        bytes32 signatureRoot = sha256(
            abi.encodePacked(sha256(signature[:64]), sha256(abi.encodePacked(signature[64:], bytes32(0))))
        );
        bytes32 keyRoot = sha256(abi.encodePacked(sha256(abi.encodePacked(pubkey, bytes16(0))), withdrawalCredentials));
        bytes32 amountRoot = sha256(
            abi.encodePacked(toLittleEndian(uint64(msg.value / 1 gwei)), bytes24(0), signatureRoot)
        );
        require(
            sha256(abi.encodePacked(keyRoot, amountRoot)) == depositDataRoot,
            "root"
        );
        emit DepositEvent(pubkey, withdrawalCredentials, msg.value, signature);
    }

    function toLittleEndian(uint64 value) private pure returns (bytes8 result) {
        for (uint256 place = 0; place < 8; place++) {
            result |= bytes8(uint64((value >> (8 * place)) & 0xff) << uint64(56 - 8 * place));
        }
    }
}
