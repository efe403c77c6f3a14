/** Names in place of addresses: which service serves a name, and what it resolves to. */
export {
  getNameServiceConfig,
  isContainZWSP,
  isValidNSDomain,
  type NameServiceConfig,
  normalize,
  ZWSP_GLOBAL_REGEX,
} from './domains';
export { ENSError, ENSResolveError } from './nameErrors';
export { formatZWSP, insertNodeBetweenNodes } from './nodeLists';
export { COIN_TYPES, getAddressFromDomain, type ResolvedName } from './resolveName';
