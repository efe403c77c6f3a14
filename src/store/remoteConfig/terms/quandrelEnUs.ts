/*
 * Holds the English terms of the exchange service, with its privacy policy, as plain data in the
 * shape that toHtml takes. There is no logic here beyond the company name, which is put into the
 * introduction when the module loads. The sentences describe how the app behaves, for example that
 * it shows the service fee and the expected network fee before the user confirms, so a change to
 * that behaviour can make a sentence here untrue.
 */
import { COMPANY_NAME } from '@/base/buildConfig';
import type { TermsText } from './document';

/**
 * In each chapter the first string is the heading and the others are its paragraphs, so a
 * paragraph put first would be shown as the heading. Headings carry no number, because toHtml
 * counts them: the privacy policy takes up the last three of twelve chapters and comes out as 10
 * to 12. These three must stay last, since the introduction speaks of the privacy policy at the
 * end. A chapter added before them shifts their numbers, which breaks nothing here, as no text
 * refers to a chapter by number.
 */
export const quandrelEnUs: TermsText = {
  language: 'en',
  title: 'Term of Service',
  introduction: `These terms are an agreement between you and ${COMPANY_NAME} about Quandrel, the exchange service inside the Velmora wallet app. The privacy policy at the end belongs to them. By trading you accept both.`,
  chapters: [
    [
      'The service',
      'Quandrel finds prices for exchanging one digital asset for another and prepares the transactions that settle the exchange on the blockchain. Your assets leave your wallet only through transactions that you sign.',
      'Prices come from market makers and from public liquidity pools. We are not your counterparty, your broker or your adviser.',
    ],
    [
      'Who may trade',
      'You must be of legal age and may not trade from a place, or as a person, for whom such services are forbidden or sanctioned.',
    ],
    [
      'Orders',
      'An order is binding once you have signed it. It is settled at the price that you confirmed, within the slippage that you allowed, or not at all.',
      'An order may expire, be refused by a market maker or fail on the blockchain. Network fees of a failed transaction are not returned.',
    ],
    [
      'Token allowances',
      'Before the first trade of a token you allow the exchange contract to take this token from your wallet. You can see and withdraw these allowances at any time in the allowance management.',
    ],
    [
      'Fees',
      'The app shows the fee of the service and the expected network fee before you confirm. Both may change from one order to the next.',
    ],
    [
      'Tokens',
      'That a token can be traded is no recommendation. Tokens may lose all their value, be copied by impostors or be restricted by their issuers. Check the contract address before you trade.',
    ],
    [
      'Forbidden conduct',
      'You may not manipulate prices, trade with yourself to feign demand, disturb the service, or use it for money laundering, fraud or any other unlawful purpose. We may refuse orders that look like such conduct.',
    ],
    [
      'Liability',
      'The service is provided as it is. As far as the law permits, we are not liable for price changes, errors of smart contracts, failures of blockchains or networks, or the conduct of market makers and token issuers.',
    ],
    [
      'Changes',
      'We may change or end the service. When these terms change, the app asks for your consent before your next trade.',
    ],
    [
      'Privacy policy: what we process',
      'To quote and settle your orders we process your public address, the assets and amounts of your orders, their transactions, the identifier of your installation, and technical data such as the app version and your network address.',
      'We never receive your keys, your mnemonic phrase or your password.',
    ],
    [
      'Privacy policy: why, and who receives it',
      'We use these data to run the service, to prevent abuse and to meet legal duties. Market makers receive the orders that they are asked to fill. Settled trades become public on the blockchain and stay there.',
      'We do not sell your data.',
    ],
    [
      'Privacy policy: your rights',
      'We keep order data as long as the service and the law require. You may ask for access, correction or deletion of the data that we hold through the official channels listed in the app.',
    ],
  ],
};
