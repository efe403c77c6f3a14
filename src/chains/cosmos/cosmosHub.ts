/** All that the app knows of Cosmos, apart from the calls to its node. */
export * from './messageTypes';
export * from './staking';
export * from './transactions';
