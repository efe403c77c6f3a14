import { ed25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';

// A run signs a few times. With the library's usual tables the first time would take a phone about a second.
for (const { Point } of [secp256k1, ed25519]) Point.BASE.precompute(4);
