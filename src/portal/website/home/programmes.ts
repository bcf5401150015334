import type { Pages, Portal } from '../../portal';
import { HOMEBLOCKS_BASE } from '../content/home';
import { publicFee } from '../public-items';

export const pages: Pages = ['home'];

/** In the order of the home page's cards, with the notebook's owner on its label. */
const notebooks = [
  { key: 'kinder', short: 'Kids', owner: 'Bảo Na', group: 'KA-02' },
  { key: 'adventure', short: 'Adventure', owner: 'Gia Bảo', group: 'A3-05' },
  { key: 'discovery', short: 'Discovery', owner: 'Khánh Vy', group: 'B2-01' },
  { key: 'ielts', short: 'IELTS', owner: 'Hoàng An', group: 'WAY-01' },
  { key: 'ai', short: 'AI', owner: '', group: '' },
  { key: 'stem', short: 'STEM', owner: '', group: '' },
];

export function bindings(page: Portal) {
  const { HOMEBLOCKS, PROGCARDS } = page.siteView();
  const { priceListed } = page.siteInfo();
  const builtin = cardTexts(HOMEBLOCKS_BASE.progCards);
  const texts = cardTexts(HOMEBLOCKS.progCards);
  return {
    programmes: HOMEBLOCKS,
    feeLineOn: priceListed === true,
    fees: notebooks.slice(0, 4).map(({ key, short }) => ({ key, short, fee: publicFee(page, key) })),
    programmeCards: notebooks.map(({ key, owner, group }, place) => {
      const [age, length, name, about] = [0, 1, 2, 3].map(
        (cell) => texts[place]?.[cell] || builtin[place]?.[cell] || '',
      );
      const picture = PROGCARDS.find((card) => card.key === key);
      const image = picture?.image ?? '';
      return {
        key,
        owner,
        group,
        age,
        length,
        name,
        about,
        image: image || `./assets/images/cover-${key}.svg`,
        alt: image ? (picture?.alt ?? '') : '',
        /** A photo that an administrator has chosen stands without the notebook's label. */
        labelOn: !picture?.cms || !image,
        credit: (picture?.cms && image && picture.credit) || '',
        more: owner ? 'Xem lộ trình →' : 'Tìm hiểu thêm →',
        open: page.open(key),
      };
    }),
  };
}

function cardTexts(lines: string): readonly (readonly string[])[] {
  return globalThis.OESiteContent?.pipes(lines, 4) ?? lines.split('\n').map((line) => line.split(' | '));
}
