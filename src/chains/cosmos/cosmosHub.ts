/** All that the app knows of Cosmos, apart from the calls to its node. */
