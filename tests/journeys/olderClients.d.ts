/** An older version of the package, which has the same calls. */
declare module 'walletconnect-older' {
  export { SignClient } from '@walletconnect/sign-client';
}
