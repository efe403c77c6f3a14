// SPDX-License-Identifier: CC0-1.0
pragma solidity 0.8.30;

interface ERC1155Receiver {
    function onERC1155Received(address operator, address from, uint256 id, uint256 value, bytes calldata data)
        external
        returns (bytes4);
}

/// The ERC-1155 collection of the local chains. compile.sh turns it into TestTools.json.
contract TestTools {
    string public constant name = "Garden Tools";
    string public constant symbol = "TOOL";

    mapping(address => mapping(uint256 => uint256)) public balanceOf;
    mapping(address => mapping(address => bool)) public isApprovedForAll;

    event TransferSingle(address indexed operator, address indexed from, address indexed to, uint256 id, uint256 value);
    event ApprovalForAll(address indexed owner, address indexed operator, bool approved);

    constructor(address owner, uint256 id, uint256 supply) {
        balanceOf[owner][id] = supply;
        emit TransferSingle(msg.sender, address(0), owner, id, supply);
    }

    function supportsInterface(bytes4 id) external pure returns (bool) {
        return id == 0x01ffc9a7 || id == 0xd9b67a26;
    }

    function setApprovalForAll(address operator, bool approved) external {
        isApprovedForAll[msg.sender][operator] = approved;
        emit ApprovalForAll(msg.sender, operator, approved);
    }

    function safeTransferFrom(address from, address to, uint256 id, uint256 value, bytes calldata data) external {
        require(msg.sender == from || isApprovedForAll[from][msg.sender], "TestTools: not allowed");
        require(to != address(0), "TestTools: transfer to the zero address");
        require(balanceOf[from][id] >= value, "TestTools: insufficient balance for transfer");
        unchecked {
            balanceOf[from][id] -= value;
            balanceOf[to][id] += value;
        }
        emit TransferSingle(msg.sender, from, to, id, value);
        require(
            to.code.length == 0 ||
                ERC1155Receiver(to).onERC1155Received(msg.sender, from, id, value, data) ==
                ERC1155Receiver.onERC1155Received.selector,
            "TestTools: the receiver takes no tools"
        );
    }
}
