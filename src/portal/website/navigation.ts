import type { PageKey, Portal, PortalState } from '../portal';

/** A page of the website with what it is to show there, such as `{ page: 'course', course: 'kinder' }`. */
type Shown = Partial<PortalState> & { readonly page: PageKey };
type Follow = (event?: Event) => void;

export const methods = {
  /** The handler of a link within the website. The address stays as it is. */
  showPage(this: Portal, shown: Shown): Follow {
    return (event) => {
      event?.preventDefault();
      // A link may also lead to another programme or article on the same page.
      this.setState({ menuOpen: false, ...shown }, () => {
        scrollTo({ top: 0, behavior: 'instant' });
        this.focusNew();
      });
    };
  },

  /** To a programme, its questions folded. */
  open(this: Portal, course: string): Follow {
    return this.showPage({ page: 'course', course, open: {} });
  },

  /** To a section of the home page. */
  jump(this: Portal, id: string): Follow {
    return (event) => {
      event?.preventDefault();
      this.setState({ page: 'home', menuOpen: false }, () =>
        requestAnimationFrame(() => this.scrollToId(id)),
      );
    };
  },

  /** A link to a channel that the centre has not confirmed leads to the contact page. */
  channelLink(this: Portal, isConfirmed: boolean | undefined): Follow {
    return isConfirmed ? () => {} : this.showPage({ page: 'contact' });
  },
};

export const sharesBindings = true;

/** The links that stand on many pages. */
export function bindings(page: Portal) {
  const { contactOk, zaloOk, socialOk } = page.siteInfo();
  const to = (key: PageKey) => page.showPage({ page: key });
  return {
    goEco: to('eco'),
    goAbout: to('about'),
    goCampus: to('campus'),
    goNews: to('news'),
    goDocs: to('docs'),
    goPricing: to('pricing'),
    goCareers: to('careers'),
    goQuiz: to('quiz'),
    goContact: to('contact'),
    goPrivacy: page.showPage({ page: 'policy', policy: 'privacy' }),
    goTerms: page.showPage({ page: 'policy', policy: 'terms' }),

    goLms: page.goPage('lms'),

    openKinder: page.open('kinder'),
    openAdventure: page.open('adventure'),
    openDiscovery: page.open('discovery'),
    openIelts: page.open('ielts'),
    openAi: page.open('ai'),
    openStemProgram: page.open('stem'),
    openCorp: page.open('corp'),
    openStudy: page.open('study'),

    goSectionPrograms: page.jump('chuong-trinh'),
    goSectionTeachers: page.jump('giao-vien'),
    goSectionResults: page.jump('ket-qua'),
    goSectionSignup: page.jump('dang-ky'),

    callClick: page.channelLink(contactOk),
    zaloClick: page.channelLink(zaloOk),
    socialClick: page.channelLink(socialOk),
  };
}
