import type { Row } from '../../../provider/contract';
import type { Session, SessionLog } from '../../../records';
import { onValue } from '../../kit/form';
import { tabs } from '../../kit/tabs';
import type { Pages, Patch, Portal } from '../../portal';
import { classNameOf, currentLesson, isLive } from '../class-context';
import {
  contextLine,
  gvAttendHist,
  gvSchedOpts,
  isUnnumbered,
  openSession,
  otherDay,
  pickedSession,
  recordKey,
  rollOf,
  scheduleLink,
  shownSession,
  stored,
  unnumbered,
} from './records';
import { tallyOf } from './sheet';

interface State {
  readonly gvTab: 'content' | 'attend' | 'students';
  /** The session that the log, the sheet and all that was entered belong to. */
  readonly gvLogKey: string;
  readonly gvLog: Row<SessionLog> | null;
  /** The dated session that the stored records are tied to, for good. */
  readonly gvSessLinked: Session['id'];
}

export const state: State = { gvTab: 'content', gvLogKey: '', gvLog: null, gvSessLinked: '' };

export const pages: Pages = ['gvSession'];

const blank: Patch = {
  gvLog: null,
  gvSessLinked: '',
  gvAttBase: {},
  gvAttNotice: null,
  gvSessMatNotice: null,
  gvStuQ: '',
  gvStuPage: 0,
  gvStuPick: '',
};

/** Every way in reads again. Marks that were not saved wait for whoever comes back to the same session. */
export function entered(page: Portal): void {
  for (const load of [stored, gvSchedOpts, gvAttendHist]) load(page).forget();
  const session = openSession(page);
  if (!session || recordKey(session) !== page.state.gvLogKey) page.setState({ gvTab: 'content' });
}

export function updated(page: Portal): void {
  const session = openSession(page);
  const { gvLogKey, gvSessWant, gvAttDay } = page.state;
  const key = session ? recordKey(session) : '';
  if (key !== gvLogKey || (gvSessWant && gvSessWant !== gvAttDay)) {
    stored(page).forget();
    page.setState({ ...blank, ...page.gvAttendanceOf(key), gvLogKey: key });
  }
  stored(page).want(session);
  gvAttendHist(page).want(session);
  gvSchedOpts(page).want(session?.classId ?? null);
}

export function bindings(page: Portal) {
  const { card, lesson } = currentLesson(page);
  const { gvTab, gvClass, gvAttNotice } = page.state;
  const { marked, total, changed } = tallyOf(rollOf(page));
  // An administrator may open any class: it is only not here yet.
  const isLoading = card.id === '' && (!isLive(page) || page.isAdminNow());
  const all = [
    { key: 'content', label: 'Nội dung buổi học', badge: '' },
    {
      key: 'attend',
      label: 'Điểm danh',
      badge: changed ? `${changed} chưa lưu` : total ? `${marked}/${total}` : '',
    },
    { key: 'students', label: 'Học viên', badge: total ? String(total) : '' },
  ] as const;
  return {
    sessionPage: {
      classId: card.id || gvClass,
      isKnown: card.id !== '',
      isLoading,
      isForeign: card.id === '' && !isLoading,
      title: (card.id && lesson.unit) || 'Chưa có nội dung',
      label: page.sessionItemLabel(lesson.no),
      className: classNameOf(card),
      back(event: Event) {
        event.preventDefault();
        page.openClass(card.id || gvClass);
      },
      catalog: page.catalogBanner(),
      line: contextLine(page),
      unnumbered: isUnnumbered(page) ? unnumbered : '',
      // The roll call shows its notice itself.
      refusal: gvTab !== 'attend' && gvAttNotice?.tone === 'danger' ? gvAttNotice : null,
      schedule: scheduleOf(page),
      tab: gvTab,
      tabs: tabs(
        all.map((tab) => ({ ...tab, id: `oe-gv-tab-${tab.key}` })),
        gvTab,
        (key) => page.setState({ gvTab: key }, key === 'attend' ? revealSheet : undefined),
      ),
      records: stored(page),
      otherDay: otherDay(page),
    },
  };
}

/** On a phone the sheet begins below the screen's edge, where its save bar would be all that shows of it. */
function revealSheet(): void {
  const bar = document.querySelector('.gv-session .lms-tabs');
  if (bar && bar.getBoundingClientRect().bottom > innerHeight * 0.6) bar.scrollIntoView();
}

function scheduleOf(page: Portal) {
  const { gvMakeupSid } = page.state;
  const { choices, linked, sessionId, isEarly } = scheduleLink(page);
  const gvMakeupList = choices.filter(({ isMakeup }) => isMakeup);
  const onGvSessPick = (picked: Session['id']) => {
    const makeupSid = gvMakeupList.some(({ id }) => id === picked) ? picked : '';
    const change = makeupSid === gvMakeupSid ? pickedSession : shownSession;
    page.setState({ ...change(picked), gvMakeupSid: makeupSid });
  };
  const options = choices.map(({ id, label, isMakeup }) => ({
    id,
    label: isMakeup ? `${label} · Học bù` : label,
  }));
  if (linked && !options.some(({ id }) => id === linked))
    options.push({
      id: linked,
      label: linked === gvMakeupSid ? 'Buổi bù đang ghi nhận' : 'Buổi lịch đã nối',
    });
  return {
    options,
    isShown: options.length > 0 && !otherDay(page) && !isEarly,
    isLocked: linked !== '',
    hint: linked
      ? 'Nhật ký / điểm danh buổi này đã nối với buổi lịch trên — không đổi được.'
      : 'Nối bản ghi với đúng buổi lịch để khi đổi giáo viên, hệ thống biết buổi nào đã dạy.',
    value: sessionId,
    change: onValue(onGvSessPick),
    isMakeup: gvMakeupSid !== '',
    makeups: gvMakeupSid
      ? []
      : gvMakeupList.map(({ id, label }) => ({ id, label, pick: () => onGvSessPick(id) })),
    toRegular: () => onGvSessPick(''),
  };
}
