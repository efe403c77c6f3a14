// SPDX-License-Identifier: CC0-1.0
pragma solidity 0.8.30;

// The exchange's contracts on the local Ethereum chain. compile.sh turns them into Exchange.json.

address constant ETHER = address(0);

/// A token that the exchange trades.
contract ExchangeToken {
    string public name;
    string public symbol;
    uint8 public immutable decimals;
    uint256 public totalSupply;
    address private immutable issuer;

    mapping(address => uint256) public balanceOf;
    mapping(address => mapping(address => uint256)) public allowance;

    event Transfer(address indexed from, address indexed to, uint256 value);
    event Approval(address indexed owner, address indexed spender, uint256 value);

    constructor(string memory name_, string memory symbol_, uint8 decimals_, address[] memory holders, uint256 share) {
        name = name_;
        symbol = symbol_;
        decimals = decimals_;
        issuer = msg.sender;
        for (uint256 i = 0; i < holders.length; i++) mint(holders[i], share);
    }

    function transfer(address to, uint256 value) external returns (bool) {
        move(msg.sender, to, value);
        return true;
    }

    /// Like some of the oldest tokens, it changes no allowance that isn't 0.
    function approve(address spender, uint256 value) external returns (bool) {
        require(value == 0 || allowance[msg.sender][spender] == 0, "ExchangeToken: close the old allowance first");
        allowance[msg.sender][spender] = value;
        emit Approval(msg.sender, spender, value);
        return true;
    }

    function transferFrom(address from, address to, uint256 value) external returns (bool) {
        uint256 allowed = allowance[from][msg.sender];
        require(allowed >= value, "ExchangeToken: insufficient allowance");
        if (allowed != type(uint256).max) allowance[from][msg.sender] = allowed - value;
        move(from, to, value);
        return true;
    }

    /// Takes back what the issuer delivers on the token's own chain.
    function redeem(address holder, uint256 value) external {
        require(msg.sender == issuer, "ExchangeToken: not the issuer");
        burn(holder, value);
    }

    function mint(address to, uint256 value) internal {
        totalSupply += value;
        balanceOf[to] += value;
        emit Transfer(address(0), to, value);
    }

    function burn(address from, uint256 value) internal {
        require(balanceOf[from] >= value, "ExchangeToken: insufficient balance");
        balanceOf[from] -= value;
        totalSupply -= value;
        emit Transfer(from, address(0), value);
    }

    function move(address from, address to, uint256 value) private {
        require(balanceOf[from] >= value, "ExchangeToken: insufficient balance");
        balanceOf[from] -= value;
        balanceOf[to] += value;
        emit Transfer(from, to, value);
    }
}

contract WrappedEther is ExchangeToken("Wrapped Ether", "WETH", 18, new address[](0), 0) {
    function deposit() external payable {
        mint(msg.sender, msg.value);
    }

    function withdraw(uint256 value) external {
        burn(msg.sender, value);
        pay(ETHER, msg.sender, value);
    }
}

function pay(address asset, address to, uint256 amount) {
    if (asset == ETHER) {
        (bool isPaid,) = to.call{value: amount}("");
        require(isPaid, "Exchange: the receiver refuses ether");
    } else {
        require(ExchangeToken(asset).transfer(to, amount), "Exchange: the token refuses to move");
    }
}

function recover(bytes32 digest, uint8 v, bytes calldata rs) pure returns (address) {
    (bytes32 r, bytes32 s) = abi.decode(rs, (bytes32, bytes32));
    address signer = ecrecover(digest, v, r, s);
    require(signer != address(0), "Exchange: wrong signature");
    return signer;
}

/// Users allow it to take what they sell; only the settling contracts can make it do so.
contract AllowanceTarget {
    mapping(address => bool) private isSettling;

    constructor(address[] memory settling) {
        for (uint256 i = 0; i < settling.length; i++) isSettling[settling[i]] = true;
    }

    function collect(address token, address from, address to, uint256 amount) external {
        require(isSettling[msg.sender], "AllowanceTarget: not a settling contract");
        require(ExchangeToken(token).transferFrom(from, to, amount), "Exchange: the token refuses to move");
    }
}

abstract contract Settling {
    AllowanceTarget internal immutable allowances;
    WrappedEther internal immutable weth;
    mapping(bytes32 => bool) private isSettled;

    event Settled(bytes32 indexed order, address indexed receiver, uint256 amount);

    constructor(AllowanceTarget allowances_, WrappedEther weth_) {
        allowances = allowances_;
        weth = weth_;
    }

    receive() external payable {}

    function settleOnce(bytes32 order, uint256 deadline) internal {
        require(block.timestamp <= deadline, "Exchange: order expired");
        require(!isSettled[order], "Exchange: order settled before");
        isSettled[order] = true;
    }

    /// Ether comes with the call, tokens from the user's allowance.
    function collect(address asset, address user, address to, uint256 amount) internal {
        require(msg.value == (asset == ETHER ? amount : 0), "Exchange: wrong value");
        if (asset == ETHER) pay(ETHER, to, amount);
        else allowances.collect(asset, user, to, amount);
    }

    /// The fee, in 1/10000, stays here. What the user gets is rounded half up.
    function withoutFee(uint256 amount, uint256 feeFactor) internal pure returns (uint256) {
        require(feeFactor < 10_000, "Exchange: wrong fee");
        return amount - (amount * feeFactor + 4_999) / 10_000;
    }

    function payOut(bytes32 order, address asset, address receiver, uint256 amount) internal {
        pay(asset, receiver, amount);
        emit Settled(order, receiver, amount);
    }
}

/// Settles what is signed as typed data of the exchange itself.
abstract contract TypedSettling is Settling {
    bytes32 private immutable domain = keccak256(
        abi.encode(
            keccak256("EIP712Domain(string name,string version,uint256 chainId,address verifyingContract)"),
            keccak256("Quandrel"),
            keccak256("v5"),
            block.chainid,
            address(this)
        )
    );

    /// A signature is r, s, v, an empty word and the type 2.
    function checkSignature(address signer, bytes32 message, bytes calldata signature) internal view {
        require(signature.length == 98 && signature[97] == 0x02, "Exchange: wrong kind of signature");
        bytes32 digest = keccak256(abi.encodePacked(hex"1901", domain, message));
        address found = recover(digest, uint8(signature[64]), signature[:64]);
        require(found == signer, "Exchange: wrong signature");
    }
}

/// Trades at the rate of the latest quote.
contract Pool {
    struct Rate {
        uint128 given;
        uint128 taken;
    }

    mapping(bytes32 => Rate) private rates;

    receive() external payable {}

    /// Expects that the caller has paid.
    function swap(address sold, address bought, uint256 amount) external returns (uint256 given) {
        Rate memory rate = rates[keccak256(abi.encode(sold, bought))];
        require(rate.taken > 0, "Pool: no such pair");
        given = amount * rate.given / rate.taken;
        pay(bought, msg.sender, given);
    }
}

/// Has a pool fill an order.
contract AMMWrapper is TypedSettling {
    struct Order {
        address makerAddr;
        address takerAssetAddr;
        address makerAssetAddr;
        uint256 takerAssetAmount;
        uint256 makerAssetAmount;
        address userAddr;
        address receiverAddr;
        uint256 salt;
        uint256 deadline;
    }

    bytes32 private constant ORDER_TYPE = keccak256(
        "tradeWithPermit(address makerAddr,address takerAssetAddr,address makerAssetAddr,uint256 takerAssetAmount,uint256 makerAssetAmount,address userAddr,address receiverAddr,uint256 salt,uint256 deadline)"
    );

    constructor(AllowanceTarget allowances, WrappedEther weth) Settling(allowances, weth) {}

    function trade(
        address makerAddr,
        address takerAssetAddr,
        address makerAssetAddr,
        uint256 takerAssetAmount,
        uint256 makerAssetAmount,
        uint256 feeFactor,
        address userAddr,
        address receiverAddr,
        uint256 salt,
        uint256 deadline,
        bytes calldata signature
    ) external payable {
        Order memory order;
        order.makerAddr = makerAddr;
        order.takerAssetAddr = takerAssetAddr;
        order.makerAssetAddr = makerAssetAddr;
        order.takerAssetAmount = takerAssetAmount;
        order.makerAssetAmount = makerAssetAmount;
        order.userAddr = userAddr;
        order.receiverAddr = receiverAddr;
        order.salt = salt;
        order.deadline = deadline;
        settle(order, feeFactor, signature);
    }

    /// The third argument would be the pool's own; the pools here have no use for it.
    function trade(
        Order calldata order,
        uint256 feeFactor,
        bytes calldata signature,
        bytes calldata,
        address[] calldata path
    ) external payable {
        require(
            path.length > 1 && path[0] == wrapped(order.takerAssetAddr)
                && path[path.length - 1] == wrapped(order.makerAssetAddr),
            "Exchange: wrong path"
        );
        settle(order, feeFactor, signature);
    }

    function wrapped(address asset) private view returns (address) {
        return asset == ETHER ? address(weth) : asset;
    }

    function settle(Order memory order, uint256 feeFactor, bytes calldata signature) private {
        bytes32 message = keccak256(abi.encode(ORDER_TYPE, order));
        checkSignature(order.userAddr, message, signature);
        settleOnce(message, order.deadline);

        collect(order.takerAssetAddr, order.userAddr, order.makerAddr, order.takerAssetAmount);
        uint256 given =
            Pool(payable(order.makerAddr)).swap(order.takerAssetAddr, order.makerAssetAddr, order.takerAssetAmount);
        uint256 amount = withoutFee(given, feeFactor);
        require(amount >= order.makerAssetAmount, "Exchange: less than the minimum");
        payOut(message, order.makerAssetAddr, order.receiverAddr, amount);
    }
}

/// Settles a market maker's firm quote.
contract RFQ is TypedSettling {
    struct Order {
        address takerAddr;
        address makerAddr;
        address takerAssetAddr;
        address makerAssetAddr;
        uint256 takerAssetAmount;
        uint256 makerAssetAmount;
        address receiverAddr;
        uint256 salt;
        uint256 deadline;
        uint256 feeFactor;
    }

    bytes32 private constant ORDER_TYPE = keccak256(
        "fillWithPermit(address makerAddr,address takerAssetAddr,address makerAssetAddr,uint256 takerAssetAmount,uint256 makerAssetAmount,address takerAddr,address receiverAddr,uint256 salt,uint256 deadline,uint256 feeFactor)"
    );
    /// The market maker doesn't know the receiver.
    bytes32 private constant OFFER_TYPE = keccak256(
        "Offer(address makerAddr,address takerAssetAddr,address makerAssetAddr,uint256 takerAssetAmount,uint256 makerAssetAmount,address takerAddr,uint256 salt,uint256 deadline,uint256 feeFactor)"
    );

    constructor(AllowanceTarget allowances, WrappedEther weth) Settling(allowances, weth) {}

    function fill(Order calldata order, bytes calldata makerSignature, bytes calldata userSignature)
        external
        payable
    {
        bytes memory assets = abi.encode(
            order.makerAddr,
            order.takerAssetAddr,
            order.makerAssetAddr,
            order.takerAssetAmount,
            order.makerAssetAmount,
            order.takerAddr
        );
        bytes memory terms = abi.encode(order.salt, order.deadline, order.feeFactor);
        bytes32 offer = keccak256(bytes.concat(OFFER_TYPE, assets, terms));
        bytes32 message = keccak256(abi.encodePacked(ORDER_TYPE, assets, abi.encode(order.receiverAddr), terms));
        checkSignature(order.makerAddr, offer, makerSignature);
        checkSignature(order.takerAddr, message, userSignature);
        // The same offer for another receiver is the same offer.
        settleOnce(offer, order.deadline);

        collect(order.takerAssetAddr, order.takerAddr, order.makerAddr, order.takerAssetAmount);
        bool isEther = order.makerAssetAddr == ETHER;
        address given = isEther ? address(weth) : order.makerAssetAddr;
        allowances.collect(given, order.makerAddr, address(this), order.makerAssetAmount);
        if (isEther) weth.withdraw(order.makerAssetAmount);
        uint256 amount = withoutFee(order.makerAssetAmount, order.feeFactor);
        payOut(message, order.makerAssetAddr, order.receiverAddr, amount);
    }
}

struct ZeroExOrder {
    address makerAddress;
    address takerAddress;
    address feeRecipientAddress;
    address senderAddress;
    uint256 makerAssetAmount;
    uint256 takerAssetAmount;
    uint256 makerFee;
    uint256 takerFee;
    uint256 expirationTimeSeconds;
    uint256 salt;
    bytes makerAssetData;
    bytes takerAssetData;
}

/// Reads the token's address from "0xf47261b0" and a word.
function decodeToken(bytes memory assetData) pure returns (address token) {
    require(assetData.length == 36 && bytes4(assetData) == 0xf47261b0, "ZeroEx: wrong asset");
    assembly {
        token := mload(add(assetData, 36))
    }
}

/// What the exchange needs of version 2 of the 0x protocol: it fills whole orders of tokens.
contract ZeroExExchange {
    bytes32 public immutable domain = keccak256(
        abi.encode(
            keccak256("EIP712Domain(string name,string version,address verifyingContract)"),
            keccak256("0x Protocol"),
            keccak256("2"),
            address(this)
        )
    );
    bytes32 private constant ORDER_TYPE = keccak256(
        "Order(address makerAddress,address takerAddress,address feeRecipientAddress,address senderAddress,uint256 makerAssetAmount,uint256 takerAssetAmount,uint256 makerFee,uint256 takerFee,uint256 expirationTimeSeconds,uint256 salt,bytes makerAssetData,bytes takerAssetData)"
    );

    mapping(bytes32 => bool) private isFilled;

    function fillOrKillOrder(ZeroExOrder calldata order, uint256 takerAssetFillAmount, bytes calldata signature)
        external
    {
        bytes32 hash = hashOrder(order);
        require(signature.length == 66 && signature[65] == 0x02, "ZeroEx: wrong kind of signature");
        require(recover(hash, uint8(signature[0]), signature[1:65]) == order.makerAddress, "ZeroEx: wrong signature");
        require(order.takerAddress == address(0) || order.takerAddress == msg.sender, "ZeroEx: wrong taker");
        require(order.senderAddress == address(0) || order.senderAddress == msg.sender, "ZeroEx: wrong sender");
        require(block.timestamp < order.expirationTimeSeconds, "ZeroEx: order expired");
        require(takerAssetFillAmount == order.takerAssetAmount, "ZeroEx: wrong amount");
        require(!isFilled[hash], "ZeroEx: order filled before");
        isFilled[hash] = true;

        move(order.takerAssetData, msg.sender, order.makerAddress, order.takerAssetAmount);
        move(order.makerAssetData, order.makerAddress, msg.sender, order.makerAssetAmount);
    }

    function hashOrder(ZeroExOrder calldata order) private view returns (bytes32) {
        bytes memory people =
            abi.encode(order.makerAddress, order.takerAddress, order.feeRecipientAddress, order.senderAddress);
        bytes memory amounts =
            abi.encode(order.makerAssetAmount, order.takerAssetAmount, order.makerFee, order.takerFee);
        bytes memory rest = abi.encode(
            order.expirationTimeSeconds, order.salt, keccak256(order.makerAssetData), keccak256(order.takerAssetData)
        );
        bytes32 message = keccak256(bytes.concat(ORDER_TYPE, people, amounts, rest));
        return keccak256(abi.encodePacked(hex"1901", domain, message));
    }

    function move(bytes calldata assetData, address from, address to, uint256 amount) private {
        require(ExchangeToken(decodeToken(assetData)).transferFrom(from, to, amount), "ZeroEx: no transfer");
    }
}

/// Fills a market maker's 0x order for the user, whom the order names as the receiver of its fees. The exchange's
/// own fee, in 1/10000, is the last four digits of the order's salt.
contract PMM is Settling {
    ZeroExExchange private immutable exchange;

    constructor(AllowanceTarget allowances, WrappedEther weth, ZeroExExchange exchange_) Settling(allowances, weth) {
        exchange = exchange_;
    }

    /// The signature is v, r, s, the receiver and the type 4.
    function fill(uint256 userSalt, bytes calldata data, bytes calldata userSignature) external payable {
        require(bytes4(data) == ZeroExExchange.fillOrKillOrder.selector, "Exchange: not an order");
        (ZeroExOrder memory order,,) = abi.decode(data[4:], (ZeroExOrder, uint256, bytes));
        require(userSignature.length == 86 && userSignature[85] == 0x04, "Exchange: wrong kind of signature");
        bytes32 transaction = hashTransaction(userSalt, data);
        bytes32 digest = keccak256(abi.encodePacked(transaction, userSignature[65:85]));
        address user = recover(digest, uint8(userSignature[0]), userSignature[1:65]);
        require(user == order.feeRecipientAddress, "Exchange: wrong signature");
        settleOnce(transaction, order.expirationTimeSeconds);

        collectSold(decodeToken(order.takerAssetData), user, order.takerAssetAmount);
        (bool isFilled, bytes memory reason) = address(exchange).call(data);
        if (!isFilled) rethrow(reason);

        address bought = decodeToken(order.makerAssetData);
        if (bought == address(weth)) {
            weth.withdraw(order.makerAssetAmount);
            bought = ETHER;
        }
        uint256 amount = withoutFee(order.makerAssetAmount, order.salt % 10_000);
        payOut(transaction, bought, address(bytes20(userSignature[65:85])), amount);
    }

    function collectSold(address sold, address user, uint256 amount) private {
        if (sold == address(weth) && msg.value > 0) {
            require(msg.value == amount, "Exchange: wrong value");
            weth.deposit{value: amount}();
        } else {
            collect(sold, user, address(this), amount);
        }
        ExchangeToken(sold).approve(address(exchange), amount);
    }

    function hashTransaction(uint256 salt, bytes calldata data) private view returns (bytes32) {
        bytes32 kind = keccak256("ZeroExTransaction(uint256 salt,address signerAddress,bytes data)");
        bytes32 message = keccak256(abi.encode(kind, salt, address(this), keccak256(data)));
        return keccak256(abi.encodePacked(hex"1901", exchange.domain(), message));
    }
}

function rethrow(bytes memory reason) pure {
    assembly {
        revert(add(reason, 32), mload(reason))
    }
}

/// Where wallets and the relayer hand in orders.
contract Quandrel {
    address private immutable amm;
    address private immutable rfq;
    address private immutable pmm;

    constructor(address amm_, address rfq_, address pmm_) {
        amm = amm_;
        rfq = rfq_;
        pmm = pmm_;
    }

    function toAMM(bytes calldata data) external payable {
        forward(amm, data);
    }

    function toRFQ(bytes calldata data) external payable {
        forward(rfq, data);
    }

    function toPMM(bytes calldata data) external payable {
        forward(pmm, data);
    }

    function forward(address settling, bytes calldata data) private {
        (bool isSettled, bytes memory reason) = settling.call{value: msg.value}(data);
        if (!isSettled) rethrow(reason);
    }
}
