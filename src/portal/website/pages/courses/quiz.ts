import { entryOf } from '../../../../common/record';
import type { Pages, Portal } from '../../../portal';
import { PLANS } from '../../content/plans';
import { LEVEL_START, QUIZ } from '../../content/quiz';
import { campusToVisit, namedCampuses, publicFee } from '../../public-items';

interface State {
  /** The answers' codes by the question's key. */
  readonly quiz: Readonly<Record<string, string>>;
  /** The question that shows; after the last one, the result. */
  readonly quizStep: number;
}

export const state: State = { quiz: {}, quizStep: 0 };

export const pages: Pages = ['quiz'];

export function bindings(page: Portal) {
  const { QUIZ: texts } = page.siteView();
  const { quizStep } = page.state;
  const question = QUIZ[quizStep];
  return {
    isQuiz: true,
    quizTitle: texts.intro?.title || 'Lộ trình nào hợp với bạn?',
    quizLead: texts.intro?.sub,
    quizQuestion: question && questionView(page, question.key),
    quizCount: `Câu ${quizStep + 1} / ${QUIZ.length}`,
    quizProgress: Math.round((quizStep / QUIZ.length) * 100),
    quizBackLabel: quizStep === 0 ? 'Bỏ qua, xem tất cả chương trình' : '← Câu trước',
    quizBack: quizStep === 0 ? page.jump('chuong-trinh') : () => turnTo(page, { quizStep: quizStep - 1 }),
    quizResult: question ? null : resultView(page),
    quizRestart: () => turnTo(page, { quiz: {}, quizStep: 0 }),
  };
}

/** Another question, or the result. On a phone its first words may lie above the answer that was tapped. */
function turnTo(page: Portal, step: Pick<State, 'quizStep'> & Partial<State>): void {
  page.setState(step, () => {
    page.focusNew(document.querySelector('.quiz-card'));
    document.activeElement?.scrollIntoView({ block: 'nearest' });
  });
}

/** Published texts lie over the built-in ones, word by word. The answers' codes stay. */
function questionView(page: Portal, key: string) {
  const question = QUIZ.find((one) => one.key === key);
  const edited = page.siteView().QUIZ[key];
  const rows = globalThis.OESiteContent?.pipes(edited?.opts, 3) ?? [];
  const campuses = namedCampuses(page).map(({ key: v = '', name, city }) => ({ v, label: name, desc: city }));
  const hasPlaces = key !== 'city' || campuses.length > 0;
  const answers = key === 'city' ? campuses : (question?.opts ?? []);
  const options = hasPlaces ? answers : [noCampus];
  return {
    title: edited?.title || question?.q,
    hint: hasPlaces ? edited?.sub || question?.sub : 'Cơ sở chưa công bố — website không giữ chỗ dự giờ.',
    options: options.map(({ v, label, desc }) => {
      const [, ownLabel, ownDesc] = rows.find(([code]) => code === v) ?? [];
      return {
        key: v,
        label: ownLabel || label,
        desc: ownDesc || desc,
        isChosen: page.state.quiz[key] === v,
        pick: ({ detail }: MouseEvent) => {
          // The second half of a double click would answer the next question.
          if (detail > 1) return;
          const { quiz, quizStep } = page.state;
          turnTo(page, { quiz: { ...quiz, [key]: v }, quizStep: quizStep + 1 });
        },
      };
    }),
  };
}

const noCampus = { v: 'pending', label: 'Chưa công bố cơ sở', desc: 'Trung tâm xếp khi có địa điểm' };

/** Age decides first. Where the learner would like to study never changes the programme. */
export function programmeFor({ age, level, goal }: State['quiz']): string {
  if (age === '4-7') return 'kinder';
  if (age === '8-11') return 'adventure';
  if (age === '12-17') return level === 'new' ? 'discovery' : 'ielts';
  return goal === 'work' ? 'corp' : 'ielts';
}

function resultView(page: Portal) {
  const { quiz } = page.state;
  const { PLANS: plans, QUIZRES, QUIZLEVEL } = page.siteView();
  const programme = programmeFor(quiz);
  const plan = plans.find(({ key }) => key === programme) ?? plans[0] ?? PLANS[0];
  const level = entryOf(LEVEL_START, quiz.level) ? (quiz.level ?? 'new') : 'new';
  const campus = campusToVisit(page, quiz.city);
  return {
    programme,
    name: plan?.name,
    age: plan?.age,
    why: QUIZRES[programme]?.why || QUIZRES.ielts?.why,
    level: QUIZLEVEL[level]?.label || entryOf(LEVEL_START, level),
    fee: publicFee(page, plan?.key ?? ''),
    sessions: plan?.sessions,
    campus,
    book: page.showPage({ page: 'contact', campus: campus.key }),
    open: page.open(programme),
  };
}
