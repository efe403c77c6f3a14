/*
 * Answers the main API's JSON-RPC calls from the shared state and a few fixed tables. The device
 * and profile calls write to that state, the notification list filters it, and the help centre's
 * answers are derived from the articles. Who is asking comes from a request header, not from the
 * parameters. Loans, registration terms and the catalogue are merged into the same map, where a
 * later entry replaces an earlier one of the same name.
 */
import { readdirSync } from 'node:fs';
import { ARTICLES, CATEGORIES, SECTIONS } from './articles';
import { catalogue } from './catalogue';
import { eosLoans } from './eosAccounts';
import { getRegistrationTerms } from './eosRegistrations';
import { type MakeService, ServiceError } from './service';
import { DICTIONARIES } from './translations';

interface NotificationQuery {
  displayGroup: 'all' | 'wallet' | 'system';
  /**
   * In seconds, without the start and with the end: [100, 200] leaves out timestamp 100 and keeps
   * 200. A missing end sets no upper limit.
   */
  timeRange: [start: number, end?: number];
}

/** The main API: devices, identities, notifications, configuration and the DApp catalogue. */
export const rails: MakeService = ({ url, headers, state }) => {
  return {
    methods: {
      'configuration.getGlobal': () => ({
        timestamp: Math.floor(Date.now() / 1000),
        locales: readdirSync(DICTIONARIES).map((file) => file.replace('.json', '')),
      }),
      'version.getLatest': () => state.latestVersion,
      'device.sync'(device: { deviceToken: string }) {
        state.devices.set(device.deviceToken, device);
        return 'ok';
      },
      'identity.profile'(changes: { email?: string }) {
        const identifier = String(headers['x-identifier'] ?? '');
        // Without this check, callers that send no identifier would share one profile under the
        // empty key.
        if (!identifier) throw new ServiceError('no identifier');
        const known = state.profiles.get(identifier) ?? { email: '', quizPassed: false };
        // An absent email keeps the stored one, while an empty string replaces it; `quizPassed` is
        // carried over either way.
        const identity = { ...known, ...(changes.email !== undefined && { email: changes.email }) };
        state.profiles.set(identifier, identity);
        return { identity };
      },
      'notification.getList': ({ displayGroup, timeRange: [start, end = Infinity] }: NotificationQuery) =>
        state.notifications.filter(
          ({ timestamp, displayGroup: group }) =>
            timestamp > start && timestamp <= end && (displayGroup === 'all' || group === displayGroup),
        ),

      'market.getList': () => [{ market: 'Quandrel', pairs: ['ETH_USDT'] }],

      'helpCenter.getQuestionTypes': () => ({
        categories: CATEGORIES.map(({ id, name }) => ({
          rawId: id,
          name,
          rank: 10 - id,
          sections: SECTIONS.filter((section) => section.category_id === id).map((section) => ({
            rawId: section.id,
            rawCategoryId: id,
            name: section.name,
          })),
        })),
      }),
      'helpCenter.getHotQuestions': () => ({
        questions: ARTICLES.slice(0, 3).map(({ id, title, section_id: section }, index) => ({
          id,
          title,
          rank: 3 - index,
          rawCategoryId: SECTIONS.find((each) => each.id === section)?.category_id,
          rawSectionId: section,
        })),
      }),

      ...eosLoans(state.eos),
      'eos.getCreationByEth': getRegistrationTerms,
      ...catalogue({ url }),
    },
  };
};
