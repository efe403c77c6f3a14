// SPDX-License-Identifier: CC0-1.0
pragma solidity 0.8.30;

interface Token {
    function transfer(address to, uint256 value) external returns (bool);
    function transferFrom(address from, address to, uint256 value) external returns (bool);
}

/// Holds what lies on the local zkSync. compile.sh turns it into ZkSync.json.
contract ZkSync {
    address private immutable operator;

    event Deposit(address indexed owner, address indexed token, uint256 amount);

    constructor(address owner) {
        operator = owner;
    }

    function depositETH(address zkSyncAddress) external payable {
        require(msg.value > 0, "M");
        emit Deposit(zkSyncAddress, address(0), msg.value);
    }

    function depositERC20(address token, uint104 amount, address zkSyncAddress) external {
        require(amount > 0, "M");
        require(Token(token).transferFrom(msg.sender, address(this), amount), "c");
        emit Deposit(zkSyncAddress, token, amount);
    }

    /// Pays out what has been withdrawn on zkSync.
    function payOut(address token, uint256 amount, address payable to) external {
        require(msg.sender == operator, "o");
        if (token == address(0)) {
            (bool isPaid, ) = to.call{value: amount}("");
            require(isPaid, "d");
        } else {
            require(Token(token).transfer(to, amount), "c");
        }
    }
}
