import type { NetworkRecord } from '@/store/models/types';
import type { NetworkConfig } from '@/store/remoteConfig/types';

interface Subject {
  network?: Partial<Pick<NetworkRecord, 'caip2'>> | null;
}

/** Names the entry that holds the subject's values. */
export type ConfigRule = (subject: Subject) => string | undefined;

export const CAIP2Rule: ConfigRule = ({ network }) => network?.caip2;
/** The family of a network, which is "eip155" for all EVM networks. */
export const NamespaceRule: ConfigRule = ({ network }) => network?.caip2?.split(':')[0];
export const FallbackRule: ConfigRule = () => '*';

/** Finds what a configuration holds for a network; the first rule that finds an entry decides. */
export class ConfigMatcher {
  constructor(
    private readonly options: { isMatchUnique: boolean },
    private readonly rules: ConfigRule[],
    private readonly subject: Subject,
  ) {}

  /** Unless the match is to be unique, the lists of all rules are joined in their order. */
  parse<Item>(config: NetworkConfig<Item[]>): Item[] | undefined {
    const lists = this.rules.flatMap((rule) => {
      const key = rule(this.subject);
      const list = key && Object.hasOwn(config, key) ? config[key] : undefined;
      return list ? [list] : [];
    });
    return this.options.isMatchUnique || lists.length === 0 ? lists[0] : lists.flat();
  }
}
