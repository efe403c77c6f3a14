// Reanimated styles through a test double of its own when it believes to run under Jest.
process.env.NODE_ENV = 'development';
Object.assign(globalThis, { __DEV__: false });
