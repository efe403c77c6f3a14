// SPDX-License-Identifier: CC0-1.0
pragma solidity 0.8.30;

interface ERC721Receiver {
    function onERC721Received(address operator, address from, uint256 id, bytes calldata data) external returns (bytes4);
}

/// The ERC-721 collection of the local chains. compile.sh turns it into TestBoats.json.
contract TestBoats {
    string public constant name = "Paper Boats";
    string public constant symbol = "BOAT";

    mapping(uint256 => address) private owners;
    mapping(address => uint256) public balanceOf;
    mapping(uint256 => address) public getApproved;
    mapping(address => mapping(address => bool)) public isApprovedForAll;

    event Transfer(address indexed from, address indexed to, uint256 indexed id);
    event Approval(address indexed owner, address indexed approved, uint256 indexed id);
    event ApprovalForAll(address indexed owner, address indexed operator, bool approved);

    constructor(address owner, uint256[] memory ids) {
        balanceOf[owner] = ids.length;
        for (uint256 i = 0; i < ids.length; i++) {
            owners[ids[i]] = owner;
            emit Transfer(address(0), owner, ids[i]);
        }
    }

    function supportsInterface(bytes4 id) external pure returns (bool) {
        return id == 0x01ffc9a7 || id == 0x80ac58cd;
    }

    function ownerOf(uint256 id) public view returns (address owner) {
        owner = owners[id];
        require(owner != address(0), "TestBoats: no such boat");
    }

    function approve(address approved, uint256 id) external {
        address owner = ownerOf(id);
        require(msg.sender == owner || isApprovedForAll[owner][msg.sender], "TestBoats: not allowed");
        getApproved[id] = approved;
        emit Approval(owner, approved, id);
    }

    function setApprovalForAll(address operator, bool approved) external {
        isApprovedForAll[msg.sender][operator] = approved;
        emit ApprovalForAll(msg.sender, operator, approved);
    }

    function transferFrom(address from, address to, uint256 id) public {
        require(ownerOf(id) == from, "TestBoats: transfer from incorrect owner");
        require(to != address(0), "TestBoats: transfer to the zero address");
        require(
            msg.sender == from || getApproved[id] == msg.sender || isApprovedForAll[from][msg.sender],
            "TestBoats: not allowed"
        );
        delete getApproved[id];
        owners[id] = to;
        balanceOf[from] -= 1;
        balanceOf[to] += 1;
        emit Transfer(from, to, id);
    }

    function safeTransferFrom(address from, address to, uint256 id) external {
        safeTransferFrom(from, to, id, "");
    }

    function safeTransferFrom(address from, address to, uint256 id, bytes memory data) public {
        transferFrom(from, to, id);
        require(
            to.code.length == 0 ||
                ERC721Receiver(to).onERC721Received(msg.sender, from, id, data) == ERC721Receiver.onERC721Received.selector,
            "TestBoats: the receiver takes no boats"
        );
    }
}
