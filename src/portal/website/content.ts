/*
 * Assembles the full set of built-in website content from static texts and a view of the centre's
 * facts. Many entries pass straight through, while the about, ecosystem, home block and hiring
 * entries are rebuilt with facts and fall back when one is absent. The constants declared after
 * builtinContent are filled in as the module loads, so calling it before loading has finished
 * would throw.
 */
import type { ContentSet, TitledText } from '../../rules/website/content/set';
import { piped, titled } from '../../rules/website/content/text-forms';
import type { FactsView } from '../../rules/website/facts/view';
import { ABOUT_BASE } from './content/about';
import { CAMPUSES, CONTACTPAGE_BASE } from './content/campuses';
import { HIRE_HERO_BASE, HIRE_STEPS, JOBS, PERKS } from './content/careers';
import { COURSECOMMON_BASE, COURSES, FAQS } from './content/courses';
import { DOC_SETS, DOCPAGE_BASE, DOCSETPAGE_BASE } from './content/documents';
import { ECO_BASE } from './content/ecosystem';
import { HOME_BASE, HOMEBLOCKS_BASE, PROGCARDS_BASE } from './content/home';
import { ARTICLES, NEWS_LIST } from './content/news';
import { PAGEIMGS_BASE } from './content/page-images';
import { PLANS, PRICING_BASE, PROMOS } from './content/plans';
import { privacy } from './content/policies/privacy';
import { terms } from './content/policies/terms';
import { QUIZ, QUIZ_INTRO, QUIZLEVEL_BASE, QUIZRES_BASE } from './content/quiz';
import { TEACHERS } from './content/teachers';
import { THANKS } from './content/thanks';

/**
 * Everything that the website says on its own, in the form that `OESiteContent` merges published records into. Claims
 * about the centre follow its confirmed facts; the view is empty while the facts module is missing.
 */
export function builtinContent(facts: Partial<FactsView>): ContentSet {
  // The fallbacks differ on purpose of result: ?? keeps an empty string from the facts, while ||
  // on the hiring titles replaces it. An empty hireSteps list also gives way to HIRE_STEPS. The
  // ticker is cut to three before blanks are dropped, so 'a', '', 'b', 'c' becomes two lines, a
  // and b. Lists passed through as they are stay the same objects on each call, so a caller that
  // changes one in place changes later results too.
  return {
    NEWS_LIST,
    ARTICLES,
    PLANS,
    PROMOS,
    JOBS,
    FAQS,
    CAMPUSES,
    COURSES,
    TEACHERS,
    POLICIES: { privacy: { updated, ...privacy }, terms: { updated, ...terms } },
    ABOUT: {
      ...ABOUT_BASE,
      heroTitle: facts.aboutHero ?? '',
      heroBody: facts.aboutHeroBody ?? '',
      milestones: [...ABOUT_BASE.milestones, { year: '2026', text: facts.aboutMilestone ?? '' }],
    },
    HOME: HOME_BASE,
    ECO: {
      ...ECO_BASE,
      pillars: ECO_BASE.pillars.map((pillar) => ({
        ...pillar,
        body: { AI: facts.ecoAiBody ?? '', SCHOOL: facts.ecoSchoolBody ?? '' }[pillar.tag] ?? pillar.body,
      })),
    },
    HOMEBLOCKS: {
      ...HOMEBLOCKS_BASE,
      ticker: (facts.ticker ?? []).slice(0, 3).filter(Boolean).join('\n'),
      cities: piped((facts.cityRows ?? []).map(({ city, detail, n }) => [city, detail, n])),
    },
    DOCPAGE: DOCPAGE_BASE,
    DOCSETS: DOC_SETS,
    DOCSETPAGE: DOCSETPAGE_BASE,
    PROGCARDS: PROGCARDS_BASE,
    PAGEIMGS: PAGEIMGS_BASE,
    PRICING: PRICING_BASE,
    CONTACTPAGE: CONTACTPAGE_BASE,
    COURSECOMMON: COURSECOMMON_BASE,
    HIRE: {
      ...HIRE_HERO_BASE,
      perkTitle: facts.careersPerkTitle || 'Làm việc tại Quilo',
      perks: titled(facts.jobsPayOn ? PERKS : perksUntilHiring),
      processTitle: facts.careersProcessTitle || 'Quy trình tuyển dụng',
      steps: titled(facts.hireSteps?.length ? facts.hireSteps : HIRE_STEPS),
    },
    THANKS: {
      lead: thanks('Cảm ơn — đăng ký tư vấn', THANKS.lead),
      visit: thanks('Cảm ơn — đặt lịch tham quan', THANKS.visit),
      apply: thanks('Cảm ơn — ứng tuyển', THANKS.apply),
    },
    QUIZ: {
      intro: { label: 'Phần giới thiệu', ...QUIZ_INTRO, opts: '' },
      ...Object.fromEntries(editableQuestions),
    },
    QUIZRES: QUIZRES_BASE,
    QUIZLEVEL: QUIZLEVEL_BASE,
  };
}

/**
 * Spread ahead of each policy's own fields, so a policy that had its own updated value would win.
 */
const updated = '01.07.2026';

/**
 * Stands in for PERKS until jobsPayOn is set; content.test.ts expects exactly two lines from it.
 */
const perksUntilHiring: readonly TitledText[] = [
  {
    title: 'Đứng lớp có hỗ trợ học thuật',
    body: 'Chi tiết phúc lợi và đào tạo công bố khi có đợt tuyển.',
  },
  {
    title: 'Học liệu và cổng sẵn sàng',
    body: 'Không niêm yết số giờ đào tạo hay khung lương khi chưa xác nhận.',
  },
];

/**
 * Copies title, body and steps by name, so a new field on a THANKS entry has to be added here as
 * well.
 */
const thanks = (label: string, { title, body, steps }: TitledText & { steps: readonly TitledText[] }) => ({
  label,
  title,
  body,
  steps: titled(steps),
});

// The campuses of the last question are edited as campuses.
const editableQuestions = QUIZ.filter(({ key }) => key !== 'city').map(({ key, q, sub, opts }, index) => [
  key,
  {
    label: `Câu ${index + 1}`,
    title: q,
    sub,
    opts: piped(opts.map(({ v, label, desc }) => [v, label, desc])),
  },
]);
