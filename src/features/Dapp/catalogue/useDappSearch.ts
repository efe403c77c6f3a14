import { useCallback, useEffect, useRef, useState } from 'react';
import { isValidDomain, isValidURL } from '@/base/validators';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { api } from '@/services/api/api';
import { addSearchHistory } from '@/store/dapps/dappActions';
import type { Dapp, HotSearch } from '@/store/localData/dappStates';
import { Toast } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { readDapps } from './records';
import { mayBeSecret } from './secretTexts';

const TYPING_PAUSE = 1000;

interface Search {
  keyword: string;
  isSearching: boolean;
  results: Dapp[];
}

/** The web address that a typed text stands for, if any: of a bare domain, that of its secure site. */
function toWebAddress(text: string): string | undefined {
  const [host] = text.split('/');
  const url = isValidDomain(host) ? `https://${text}` : text;
  return isValidURL(url) ? url : undefined;
}

async function reportOpening(url: string, keyword: string): Promise<void> {
  const title = keyword || (await api.dapps.getTitleFromUrl(url).catch(() => '')) || '';
  track('browser_dapp$search', { url, title });
}

async function findDapps(keyword: string): Promise<Dapp[]> {
  if (mayBeSecret(keyword)) return [];
  const results = readDapps(await api.dapps.getSearchedDapps(keyword));
  track('browser_dapp$search', { result: results.length > 0 ? 1 : 0 });
  return results;
}

/** The search of the DApp browser: a name is looked up, an address opens. */
export function useDappSearch(firstKeyword: string) {
  const [search, setSearch] = useState<Search>({ keyword: firstKeyword, isSearching: false, results: [] });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stop = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = undefined;
  }, []);
  useEffect(() => stop, [stop]);

  const remember = () => {
    const keyword = search.keyword.trim();
    if (!mayBeSecret(keyword)) addSearchHistory({ keyword });
  };

  const type = (keyword: string) => {
    stop();
    setSearch({ keyword, isSearching: true, results: [] });
    const run = setTimeout(
      async () => {
        const answer = await findDapps(keyword).catch(() => undefined);
        // An older search must not replace the results of a newer one.
        if (timer.current !== run) return;
        if (!answer) Toast.info(t('search_error'));
        setSearch({ keyword, isSearching: false, results: answer ?? [] });
      },
      keyword ? TYPING_PAUSE : 0,
    );
    timer.current = run;
  };

  const open = (url: string, { keyword = '', logo }: { keyword?: string; logo?: string } = {}) => {
    const passProps = { logo, title: keyword, url, from: 'InputUrl' };
    NavigationService.navigate({ screen: 'DappView', passProps });
    remember();
    void reportOpening(url, keyword);
  };

  const submit = (entry: HotSearch) => {
    const { keyword, url, logo } = typeof entry === 'string' ? { keyword: entry } : entry;
    if (url && isValidURL(url)) return open(url, { keyword, logo });
    const address = toWebAddress(keyword.trim());
    if (address) return open(address);
    remember();
    type(keyword);
  };

  return { ...search, address: toWebAddress(search.keyword.trim()), type, submit, open };
}
