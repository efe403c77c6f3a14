/*
 * Works out which push topics the device should have, reads which ones it has and compares the two
 * by kind. A topic is a text such as 'os__web', split and joined at the double underscore.
 */
import { Platform } from 'react-native';
import { getReadableVersion } from '@/base/device';
import { DOMAINS, getEndpoint } from '@/platform/gateway';
import { get } from '@/services/http/client';
import { getIIDInfoHost } from '@/services/http/hosts';
import { selectLocale } from '@/store/deviceSelectors';
import { selectEnv } from '@/store/localData/globalSelectors';

/** What the push service knows about a device. */
interface InstanceInformation {
  rel?: { topics?: Record<string, unknown> };
}

/** The topics that this device should be subscribed to, each named by its kind, "__" and a value. */
export function getTopics(): string[] {
  // '2.9.5.13480' gives the version '2.9.5' and the build '13480'. Both come from one match, so
  // the check of the version below covers the build too.
  const [, version, build] = /^(\d+\.\d+\.\d+)\.(\d+)$/.exec(getReadableVersion()) ?? [];
  if (!version) throw new Error(`The app version ${getReadableVersion()} has no four numbers`);
  // Each key becomes the kind of a topic. A value must not contain a double underscore, because
  // extractTopic would cut it there.
  const topics = {
    env: selectEnv().toLowerCase(),
    lang: selectLocale().replaceAll('-', '_'),
    os: Platform.OS,
    app_version: version,
    build_version: `build_${build}`,
  };
  return Object.entries(topics).map(([kind, value]) => `${kind}__${value}`);
}

export function extractTopic(topic: string): [kind: string, value: string] {
  // Parts after the second are dropped: 'a__b__c' gives 'a' and 'b'. Without a separator the value
  // is empty.
  const [kind = '', value = ''] = topic.split('__');
  return [kind, value];
}

/** Values by kind; of two topics of one kind the first counts. */
export function constructTopicMapByLinearStruct(topics: string[]): Record<string, string> {
  const values: Record<string, string> = {};
  for (const [kind, value] of topics.map(extractTopic)) values[kind] ??= value;
  return values;
}

export type TopicChange = [current: string | undefined, wanted: string];

/**
 * Goes through the wanted kinds, so a kind found only in current is not reported. subscribeTopics
 * notices it by the lengths of the lists or by a wanted kind without a current name.
 */
export function diffTopics(current: string[], wanted: string[]): TopicChange[] {
  const currentValues = constructTopicMapByLinearStruct(current);
  return Object.entries(constructTopicMapByLinearStruct(wanted))
    .filter(([kind, value]) => currentValues[kind] !== value)
    .map(([kind, value]) => {
      // Compared with undefined, since an empty value still belongs to an existing topic.
      const currentValue = currentValues[kind];
      return [currentValue === undefined ? undefined : `${kind}__${currentValue}`, `${kind}__${value}`];
    });
}

export async function getSubscribedTopics(pushToken: string | null): Promise<InstanceInformation> {
  const endpoint = await getEndpoint(DOMAINS.main);
  const host = getIIDInfoHost();
  return get<InstanceInformation>(`${endpoint?.purge(host) ?? host}/${pushToken}`, { details: true });
}

/**
 * An answer without topics gives an empty list, which makes subscribeTopics subscribe to
 * everything anew.
 */
export const getTopicNames = async (pushToken: string | null): Promise<string[]> =>
  Object.keys((await getSubscribedTopics(pushToken)).rel?.topics ?? {});
