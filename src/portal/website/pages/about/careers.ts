import type { Pages, Portal } from '../../../portal';
import { publicJobs } from '../../public-items';

export const pages: Pages = ['careers'];

export function bindings(page: Portal) {
  // Perks and steps follow what the centre has confirmed of its jobs, until an administrator writes other ones.
  const { HIRE } = page.siteView();
  const info = page.siteInfo();
  const jobs = publicJobs(page);
  const titled = (text: string) =>
    (globalThis.OESiteContent?.pipes(text, 2) ?? []).map(([title, body], place) => ({
      no: String(place + 1),
      title,
      body,
    }));
  const count = `${jobs.length} vị trí đang mở`;
  return {
    isCareers: true,
    hire: HIRE,
    jobCount: info.jobsPayOn || jobs.length > 0 ? count : info.jobCountLabel,
    careersPicture: page.sitePicture('jobs-hero'),
    perks: titled(HIRE.perks).map((perk) => ({ ...perk, no: perk.no.padStart(2, '0') })),
    jobs: jobs.map((job) => ({ ...job, line: [job.loc, job.type].filter(Boolean).join(' · ') })),
    jobOptions:
      jobs.length > 0
        ? [...jobs.map(({ title }) => title), 'Vị trí khác / gửi hồ sơ tự do']
        : ['Gửi hồ sơ khi đợt tuyển mở'],
    hireSteps: titled(HIRE.steps),
    applyLead: info.applyLead,
    talentLine: info.talentLine,
    applyLines: [...new Set([info.talentLine, info.pendingContact])],
  };
}
