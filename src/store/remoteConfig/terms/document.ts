/**
 * Turns the text of terms into one self-contained HTML page. A TermsText holds only words; toHtml
 * adds the style, the heading numbers and the paragraph tags, and joins the chapters in list
 * order.
 */
export interface TermsText {
  language: string;
  title: string;
  introduction: string;
  /** Each chapter's heading and paragraphs. */
  chapters: [heading: string, ...paragraphs: string[]][];
}

const STYLE = `
      body { margin: 20px; color: #191c1e; font: 15px/1.6 -apple-system, Roboto, "Noto Sans", sans-serif }
      h1 { font-size: 22px }
      h2 { margin-top: 28px; font-size: 17px }`;

/**
 * Nothing is escaped here, so a literal less-than sign or ampersand in a text must be written as
 * an entity.
 */
const paragraph = (text: string) => `<p>${text}</p>`;

/** A whole page, its chapters numbered in their order. */
export const toHtml = ({ language, title, introduction, chapters }: TermsText) => `<!doctype html>
<html lang="${language}">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width, initial-scale=1">
    <title>${title}</title>
    <style>${STYLE}
    </style>
  </head>
  <body>
    <h1>${title}</h1>
    ${paragraph(introduction)}
${chapters
  .map(
    ([heading, ...texts], index) => `    <h2>${index + 1}. ${heading}</h2>${texts.map(paragraph).join('')}`,
  )
  .join('\n')}
  </body>
</html>
`;
