import { entryOf } from '../../../../common/record';
import type { Pages, Portal } from '../../../portal';
import { publicFee } from '../../public-items';

interface State {
  readonly course: string;
  /** The unfolded questions, by position. */
  readonly open: Readonly<Record<number, boolean>>;
}

export const state: State = { course: 'kinder', open: {} };

export const pages: Pages = ['course'];

export function bindings(page: Portal) {
  const { COURSES, COURSECOMMON, FAQS } = page.siteView();
  const { classSizeLabel, promoTitle } = page.siteInfo();
  const { open } = page.state;
  const course = entryOf(COURSES, page.state.course);
  const key = course ? page.state.course : 'kinder';
  const shown = course ?? COURSES.kinder;
  return {
    courseKey: key,
    course: shown,
    courseFee: publicFee(page, key),
    courseIsOpen: !shown?.soon,
    classSizeLabel,
    coursePicture: page.siteEntryPicture('course', key, shown?.name),
    courseTexts: COURSECOMMON,
    coursePromo: promoTitle,
    faqs: FAQS.map(({ q, a }, place) => ({
      key: place,
      buttonId: `oe-faq-${place}`,
      panelId: `oe-faq-panel-${place}`,
      q,
      a,
      isOpen: open[place] === true,
      icon: open[place] ? '−' : '+',
      toggle: () => page.setState((now) => ({ open: { ...now.open, [place]: !now.open[place] } })),
    })),
  };
}
