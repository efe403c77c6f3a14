/*
 * Answers the app's questions about DApps from one fixed list. Each entry is first widened into
 * the record that the app receives, with an id, a rank, a logo and an address; the methods then
 * filter or pick from those records. The records are built once per call of catalogue, so its
 * methods share them, and no call changes them.
 */
import type { MakeService, Service } from './service';

interface ListedDapp {
  name: string;
  desc: string;
  chainType: string;
  categoryId: number;
  /** A site of the local network; the others show a page that names them. */
  site?: string;
  path?: string;
  isRecommended?: boolean;
  needInjectWeb3?: boolean;
}

const categories = {
  ETHEREUM: [
    { categoryId: 1, title: 'Tools' },
    { categoryId: 2, title: 'Finance' },
    { categoryId: 3, title: 'Games' },
  ],
  EOS: [{ categoryId: 1, title: 'Tools' }],
  TRON: [{ categoryId: 2, title: 'Finance' }],
};

const ethereum = { chainType: 'ETHEREUM' };

const listed: ListedDapp[] = [
  {
    ...ethereum,
    name: 'Provider test',
    desc: 'Connects, signs and sends through the wallet of the app',
    categoryId: 1,
    path: 'provider',
    isRecommended: true,
    needInjectWeb3: true,
  },
  {
    ...ethereum,
    name: 'Corner Shop',
    desc: 'Sells small things for ether',
    categoryId: 1,
    site: 'shop',
    isRecommended: true,
  },
  { ...ethereum, name: 'Address Book', desc: 'Names for the accounts you pay', categoryId: 1 },
  { ...ethereum, name: 'Gas Clock', desc: 'When the network is quiet', categoryId: 1 },
  {
    ...ethereum,
    name: 'Harbour',
    desc: 'Lend what you hold and borrow against it, with the terms of every loan in plain sight',
    categoryId: 2,
    isRecommended: true,
  },
  { ...ethereum, name: 'Swap Yard', desc: 'Trade one token for another', categoryId: 2 },
  { ...ethereum, name: 'Pixel Farm', desc: 'Grow, harvest and trade', categoryId: 3, isRecommended: true },
  { name: 'Name Registry', desc: 'Short names on EOS', chainType: 'EOS', categoryId: 1, isRecommended: true },
  { name: 'Resource Desk', desc: 'CPU and NET for your account', chainType: 'EOS', categoryId: 1 },
  { name: 'Energy Pool', desc: 'Energy for your TRON payments', chainType: 'TRON', categoryId: 2 },
];

/**
 * Each run of characters other than letters, digits and underscores becomes one hyphen: 'Swap
 * Yard' gives 'swap-yard', the last part of its page's address.
 */
const slugOf = (name: string) => name.toLowerCase().replace(/\W+/g, '-');

/** The DApps that the backend knows. */
export function catalogue({ url }: Pick<Parameters<MakeService>[0], 'url'>): NonNullable<Service['methods']> {
  // With a site, the DApp gets a host of its own under localhost, on the port taken from url.
  // Otherwise path decides, and the slug of the name steps in when path is left out.
  const addressOf = ({ name, site, path = slugOf(name) }: ListedDapp) =>
    site ? `http://${site}.localhost:${new URL(url).port}/` : `${url}/hosts/dapps/${path}`;

  // Ids and ranks follow the order of the list, from 1, so inserting an entry renumbers those
  // after it.
  const dapps = listed.map((dapp, index) => ({
    id: index + 1,
    name: dapp.name,
    desc: dapp.desc,
    logo: `${url}/images/${encodeURIComponent(dapp.name)}.svg`,
    url: addressOf(dapp),
    chainType: dapp.chainType,
    categoryId: dapp.categoryId,
    rank: index + 1,
    needInjectWeb3: dapp.needInjectWeb3 ?? false,
    isRecommended: dapp.isRecommended ?? false,
  }));
  // Taken by position: the banners and the hottest search need the provider page first and the
  // shop second in the list.
  const [first, shop] = dapps;
  const toBanner = (text: string) => `${url}/banners/${encodeURIComponent(text)}.svg`;

  return {
    'dapp.getList'({ categoryId, chains }: { categoryId?: number; chains: string[] }) {
      // Only undefined lifts the category filter; an empty chains list finds nothing.
      const asked = dapps.filter(
        (dapp) =>
          chains.includes(dapp.chainType) && (categoryId === undefined || dapp.categoryId === categoryId),
      );
      // No DApp is in both sections, and a section is sent even when it is empty.
      return [
        { section: 'RECOMMEND', dapps: asked.filter(({ isRecommended }) => isRecommended) },
        { section: 'ALL', dapps: asked.filter(({ isRecommended }) => !isRecommended) },
      ];
    },
    'dapp.getConfig': ({ chains }: { chains: string[] }) => ({
      categories: Object.fromEntries(Object.entries(categories).filter(([chain]) => chains.includes(chain))),
    }),
    'dapp.getBannerList': () => [
      { id: 1, title: shop?.name, logo: toBanner('Pay in the corner shop'), url: shop?.url },
      { id: 2, title: first?.name, logo: toBanner('Try your wallet'), url: first?.url },
    ],
    'dapp.getHottestDappSearch': () => ['Finance', { keyword: shop?.name, logo: shop?.logo, url: shop?.url }],
    'dapp.search'(query: string) {
      // Blank input finds nothing; without that check the empty string, which is part of any text,
      // would match the whole list.
      const words = query.trim().toLowerCase();
      return words ? dapps.filter(({ name, desc }) => `${name} ${desc}`.toLowerCase().includes(words)) : [];
    },
  };
}
