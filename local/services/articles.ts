/**
 * Holds the fixed content of a help center as plain data: categories contain sections through
 * category_id, and sections contain articles through section_id. These ids must fit each other by
 * hand, as nothing here checks them.
 */
interface Section {
  id: number;
  name: string;
  category_id: number;
}

interface Article {
  id: number;
  name: string;
  title: string;
  body: string;
  updated_at: string;
  section_id: number;
  label_names: string[];
}

/**
 * Category 3 has no section and section 22 no article, so both empty cases occur.
 */
export const CATEGORIES = [
  { id: 1, name: 'First steps', description: 'Identity, backup and passwords' },
  { id: 2, name: 'Payments', description: 'Sending, receiving and fees' },
  { id: 3, name: 'Drafts', description: '' },
];

export const SECTIONS: Section[] = [
  { id: 11, name: 'Backup', category_id: 1 },
  { id: 12, name: 'Passwords', category_id: 1 },
  { id: 21, name: 'Sending', category_id: 2 },
  { id: 22, name: 'Nothing yet', category_id: 2 },
];

const write = (id: number, section: number, name: string, text: string, labels: string[] = []): Article => ({
  id,
  name,
  title: name,
  body: `<p>${text}</p>`,
  updated_at: '2026-11-02T08:30:00Z',
  section_id: section,
  label_names: labels,
});

/**
 * Ends one paragraph and leaves the next open, because write puts <p> and </p> around the whole
 * text.
 */
const LINKS =
  'See <a href="/hc/en-us/articles/102-Choose-a-strong-password">how to choose a password</a> too.</p>' +
  '<p><a href="/hc/en-us/categories/2-Payments">All about payments</a>';

/**
 * Ids 300 to 329; with article 201 they bring section 21 to 31 articles.
 */
const HINTS = Array.from({ length: 30 }, (_, index) =>
  write(300 + index, 21, `Fee hint ${index + 1}`, 'A higher fee makes a payment faster.'),
);

export const ARTICLES = [
  write(101, 11, 'Back up your wallet', `Write the phrase on paper. ${LINKS}`, ['recommend']),
  write(102, 12, 'Choose a strong password', 'Take several words that nobody connects.', ['recommend']),
  write(201, 21, 'Why does my payment take so long?', 'The network confirms it.', ['recommend']),
  ...HINTS,
];
