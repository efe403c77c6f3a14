/*
 * Holds the English terms of the wallet app itself, as plain data in the shape that toHtml takes.
 * The company name is filled into the introduction when the module loads; the rest is fixed text.
 * Several sentences state facts about the program: that keys are kept encrypted on the device and
 * are not sent, which technical data the servers receive, and that new terms are shown for
 * consent. Whoever changes what the app stores or sends has to compare these chapters with the new
 * behaviour.
 */
import { COMPANY_NAME } from '@/base/buildConfig';
import type { TermsText } from './document';

/**
 * The introduction defines "the app", and the chapters use that short form throughout, so the
 * definition has to stay ahead of them. The title is used twice by toHtml, as the title of the
 * page and as its top heading, and the language becomes the lang attribute. The order of the
 * chapters sets their numbers: the second one comes out as "2. Your keys are yours alone",
 * followed by its three paragraphs. The type asks for a heading only, so a chapter whose
 * paragraphs were forgotten would still compile and appear as a bare heading.
 */
export const velmoraEnUs: TermsText = {
  language: 'en',
  title: 'Terms of Service',
  introduction: `These terms are an agreement between you and ${COMPANY_NAME} about the Velmora wallet app ("the app"). By creating or importing a wallet you accept them. If you do not agree, please do not use the app.`,
  chapters: [
    [
      'What the app is',
      'The app is a self-custody wallet. It creates and keeps keys on your device, shows the assets that public blockchains record for your addresses, and signs the transactions that you confirm.',
      'We are not a bank, a broker or a custodian. We never hold your assets and cannot move, freeze or return them.',
    ],
    [
      'Your keys are yours alone',
      'Your mnemonic phrase, private keys, keystores and passwords give full control over your assets. They are kept encrypted on your device and are never sent to us.',
      'Write your mnemonic phrase down and keep it in a safe place offline. If you lose it together with your device or your password, nobody can restore your wallet, and we cannot either.',
      'Never show your mnemonic phrase or private keys to anyone. We will never ask you for them.',
    ],
    [
      'Your responsibilities',
      'You must be of legal age and allowed to use the app under the laws that apply to you.',
      'You keep your device and its system secure and up to date, and you check the address, amount, network and fee of every transaction before you confirm it.',
      'You do not use the app for money laundering, the financing of terrorism, fraud, the evasion of sanctions or any other unlawful purpose, and you do not attack the app or its services.',
    ],
    [
      'Transactions',
      'A transaction that a blockchain has accepted cannot be undone. Networks may be slow or congested, and a transaction may fail although its fee was spent.',
      'Network fees go to the operators of each blockchain. Where a service of the app charges a fee of its own, the app shows it before you confirm.',
      'Balances, prices and estimates come from outside sources and may be late or wrong. The record of the blockchain decides.',
    ],
    [
      'Services of others',
      'Decentralised applications, exchanges, staking providers and other services that you open through the app belong to others and have their own terms. We do not examine or control them and take no responsibility for them.',
      'An approval or a signature that you give to such a service may let it spend your assets. Grant only what you understand, and withdraw approvals that you no longer need.',
    ],
    [
      'Risks',
      'The value of digital assets can change sharply and may fall to nothing. Smart contracts may contain errors, and laws may change. Nothing in the app is investment, legal or tax advice.',
    ],
    [
      'Your data',
      'The app sends our servers what they need to work: public addresses, an identifier of your installation, the app version, the language and similar technical data. It does not send keys or passwords.',
      'Everything that a blockchain records is public and cannot be deleted.',
    ],
    [
      'Changes to the app and to these terms',
      'We may change, suspend or end functions of the app. Your keys work in other wallets as well, so your assets stay within your reach.',
      'When these terms change, the app shows you the new version and asks for your consent.',
    ],
    [
      'Warranty and liability',
      'The app is provided as it is. As far as the law permits, we give no warranty that it is free of errors or always available.',
      'As far as the law permits, we are not liable for losses caused by lost or stolen keys, mistaken transactions, failures of blockchains or networks, services of others, or events beyond our control. Rights that the law does not allow to be limited remain untouched.',
    ],
    [
      'General',
      'If a provision of these terms is invalid, the others remain in force. You reach us through the help centre and the official channels listed in the app.',
    ],
  ],
};
