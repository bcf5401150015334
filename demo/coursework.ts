/*
 * Turns a hand-written list of homework tasks, with what learners handed in and how it was graded,
 * into the records of assignments, submissions, earlier versions and grades. `tasks` and `handIns`
 * are joined by the assignment's id. `coursework` walks through them, lets the builders of the
 * app's own rules shape the assignments and submissions, and adds ids, states and times. Times are
 * written relative to a calendar that is passed in, so the whole story moves with it. Texts handed
 * in as files are put into `files` on the way, which is a side effect callers should expect.
 */
import type { Assignment, Grade, Submission, User } from '../src/records';
import {
  buildCreateAssignment,
  buildSubmissionWrite,
  gradeId,
  storagePath,
  submissionId,
} from '../src/rules/coursework';
import type { Calendar } from './calendar';
import type { Files } from './files';

/**
 * A day counted from the calendar's day zero, negative for days before it, and a time on that day.
 * `calendar.at` turns the pair into milliseconds.
 */
type Moment = readonly [day: number, clock: string];

/**
 * An assignment as it is written down here, before its moments become timestamps and the builder
 * shapes it.
 */
interface Task {
  /**
   * Also the key into `handIns` and a part of every attempt id, so a renamed task must be renamed
   * there too or its hand-ins are silently left out.
   */
  readonly id: Assignment['id'];
  readonly classId: string;
  readonly sessionNo: number;
  readonly title: string;
  readonly instructions: string;
  readonly rubric: string;
  readonly maxScore: number;
  /**
   * Names a worksheet by its id; the tasks without one leave it out.
   */
  readonly materialId?: string;
  /**
   * Needed on a draft as well, because every task gets a `dueAt`.
   */
  readonly due: Moment;
  /** Absent on a draft. */
  readonly published?: Moment;
}

/**
 * The list covers the states an assignment can be in: past its due moment, still open with day 3
 * or day 1 ahead, and draft. The drafts are `way-thi-thu` and `a3-gioi-thieu`, which have no
 * `published` moment and no hand-ins. One of them also shows empty instructions and an empty
 * rubric.
 */
const tasks: readonly Task[] = [
  {
    id: 'way-thu-moi',
    classId: 'WAY-01',
    sessionNo: 4,
    title: 'Thư mời bạn dự sinh nhật',
    instructions:
      'Viết thư khoảng 80 – 100 từ mời một người bạn: nói thời gian, địa điểm, và hỏi bạn có cần đón không.',
    rubric: 'Đủ ba ý 4 điểm · thì và giới từ 3 điểm · lời chào và lời kết hợp giọng thân mật 3 điểm',
    maxScore: 10,
    due: [-35, '21:00'],
    published: [-39, '21:10'],
  },
  {
    id: 'way-bieu-do',
    classId: 'WAY-01',
    sessionNo: 10,
    title: 'Biểu đồ: sách thư viện cho mượn',
    instructions:
      'Mô tả biểu đồ trong phiếu, ít nhất 90 từ. Bắt đầu bằng câu tổng quan, có hai câu so sánh. Được nộp lại sau khi nhận góp ý.',
    rubric: 'Tổng quan 3 điểm · chọn số liệu 3 điểm · câu so sánh 2 điểm · chính tả 2 điểm',
    maxScore: 10,
    materialId: 'm-way-bieu-do',
    due: [-2, '21:00'],
    published: [-18, '21:05'],
  },
  {
    id: 'way-noi-muon-den',
    classId: 'WAY-01',
    sessionNo: 14,
    title: 'Dàn ý nói: nơi em muốn đến',
    instructions:
      'Ghi dàn ý cho thẻ "A place you would like to visit": where, how, who with, why. Chỉ viết cụm từ, không viết thành bài.',
    rubric: 'Đủ bốn ý 4 điểm · từ vựng riêng của em 4 điểm · nhìn vào là nói được 2 điểm',
    maxScore: 10,
    due: [3, '18:00'],
    published: [-4, '21:20'],
  },
  {
    id: 'way-thi-thu',
    classId: 'WAY-01',
    sessionNo: 20,
    title: 'Thi thử chặng 2 – phần viết',
    instructions: '',
    rubric: '',
    maxScore: 20,
    due: [18, '21:00'],
  },
  {
    id: 'a1-nong-trai',
    classId: 'A1-07',
    sessionNo: 7,
    title: 'Con vật ở nông trại',
    instructions:
      'Con tô màu 6 con vật rồi viết tên bên dưới. Ba mẹ gõ lại những từ con viết, giữ nguyên chỗ con viết sai.',
    rubric: 'Mỗi từ nhận ra được: một ngôi sao',
    maxScore: 6,
    materialId: 'm-a1-nong-trai',
    due: [-31, '20:00'],
    published: [-34, '19:10'],
  },
  {
    id: 'a1-thoi-tiet',
    classId: 'A1-07',
    sessionNo: 15,
    title: 'Ba ngày thời tiết của con',
    instructions: 'Mỗi sáng con xoay bảng thời tiết và nói một câu. Ghi lại câu của ba ngày.',
    rubric: 'Mỗi ngày một ngôi sao',
    maxScore: 3,
    due: [1, '20:00'],
    published: [-6, '19:15'],
  },
  {
    id: 'a3-gioi-thieu',
    classId: 'A3-02',
    sessionNo: 1,
    title: 'Tấm thẻ giới thiệu bản thân',
    instructions:
      'Làm một tấm thẻ cỡ bàn tay: tên, tuổi, môn học em thích và một điều cả lớp chưa biết về em.',
    rubric: 'Đủ bốn ý · viết hoa đúng chỗ',
    maxScore: 10,
    due: [4, '20:00'],
  },
];

/**
 * One attempt of a learner. Its number is not written down but follows from its place in the list.
 */
interface Version {
  readonly at: Moment;
  readonly text: string;
  /** Handed in as a file of that name, with the text in it. */
  readonly file?: string;
}

/**
 * A grade as the teacher gives it; the learner, the class and the assignment are added from where
 * it stands.
 */
interface Marked {
  /**
   * May have a half point, as 9.5 does, and is meant against the `maxScore` of its task. Nothing
   * here checks that it stays within it.
   */
  readonly score: number;
  readonly comment: string;
  /**
   * When the grade was published. Its absence alone makes the grade a draft.
   */
  readonly at?: Moment;
  /** Graded before the learner handed in again. */
  readonly version?: number;
}

/**
 * Everything one learner did for one assignment. A learner should have one entry for each, since a
 * second would get the same ids and replace the first.
 */
interface HandIn {
  readonly learner: User['uid'];
  /**
   * Oldest first: the last counts as the current submission, and those before it become earlier
   * versions.
   */
  readonly versions: readonly Version[];
  /** Without `at` the grade is a draft that only the teacher sees. */
  readonly grade?: Marked;
}

/**
 * Between them the entries show the cases the screens have to deal with. For `way-bieu-do`,
 * `demo-hv-a` hands in again after a grade on version 1, `hv-01` has a grade that is still a
 * draft, `hv-10` is late by a night (day -1 against day -2 at 21:00), and the others wait to be
 * graded. The two open tasks have hand-ins but no grades yet. A key that matches no task is never
 * read.
 */
const handIns: Readonly<Record<Assignment['id'], readonly HandIn[]>> = {
  'way-thu-moi': [
    {
      learner: 'demo-hv-a',
      versions: [
        {
          at: [-37, '20:41'],
          text: "Dear Ngan,\nGuess what? I'm turning sixteen on Saturday and I'm having a small party on our roof. It starts at five, so we can watch the sunset. My dad is making grilled chicken and Khoi promised not to play his trumpet. Do you need a lift? We can pick you up at the bus stop near your house.\nSee you soon,\nHa Anh",
        },
      ],
      grade: {
        score: 9,
        comment: 'Thư có giọng riêng, đọc là muốn đến. Xem lại "having a party on our roof" – thêm "top".',
        at: [-33, '22:05'],
      },
    },
    {
      learner: 'demo-hv-b',
      versions: [
        {
          at: [-35, '20:58'],
          text: 'Hi Bach,\nMy birthday is next Sunday. Come to my house at 3 p.m. We will play football in the yard and after that we eat cake. You can go with Kiet because he know the way.\nBye,\nKhoi',
        },
      ],
      grade: {
        score: 7,
        comment: 'Đủ ý, gọn. Nhớ "he knows". Lần sau nộp sớm hơn hai phút trước hạn nhé!',
        at: [-33, '22:11'],
      },
    },
    {
      learner: 'hv-02',
      versions: [
        {
          at: [-36, '19:22'],
          text: "Dear Vy,\nI would love you to come to my birthday dinner this Friday at 6.30. It is at the noodle restaurant opposite our school. There will be only five of us because I want to talk to everybody. Tell me if your mother can't drive you.\nLove,\nLinh",
        },
      ],
      grade: {
        score: 9.5,
        comment: 'Câu "because I want to talk to everybody" rất thật. Gần như không có lỗi.',
        at: [-33, '22:14'],
      },
    },
    {
      learner: 'hv-05',
      versions: [
        {
          at: [-36, '21:47'],
          text: "Hello Long, I invite you to my birthday in Saturday. We are going to bowling. The address is Floor 5 of the shopping centre. My brother can take you with his motorbike. Don't be late like always! Kiet",
        },
      ],
      grade: {
        score: 7.5,
        comment: 'Vui và tự nhiên. Sửa: "on Saturday", "go bowling". Tách thư thành ba đoạn.',
        at: [-33, '22:20'],
      },
    },
    {
      learner: 'hv-07',
      versions: [
        {
          at: [-35, '18:30'],
          text: "Dear friend,\nPlease come to my birthday party. The time is 7 o'clock and the place is my home. There are foods and drinks. I am looking forward to see you.\nYours faithfully,\nBui Gia Bach",
        },
      ],
      grade: {
        score: 6.5,
        comment: 'Thư hơi giống thông báo: gọi tên bạn, kể một điều sẽ làm. "Looking forward to seeing you."',
        at: [-32, '08:40'],
      },
    },
    {
      learner: 'hv-08',
      versions: [
        {
          at: [-36, '20:05'],
          text: "Hi Tram!\nThis year I don't want a cake, I want a picnic. Let's meet at Thong Nhat Park on Sunday morning, next to the big lake. Bring a hat and your little dog. Shall I ask my aunt to pick you up at eight?\nHugs,\nMai",
        },
      ],
      grade: {
        score: 9,
        comment: 'Ý "không bánh, có picnic" mở thư rất hay. Dùng "Shall I" đúng chỗ.',
        at: [-32, '08:44'],
      },
    },
  ],
  'way-bieu-do': [
    {
      learner: 'demo-hv-a',
      versions: [
        {
          at: [-13, '21:15'],
          file: 'bieu-do-ha-anh.txt',
          text: 'The chart shows books borrowed from the school library from January to June. In January there were 120 books. In February there were 90 books. In March there were 150 books. In April there were 180 books. In May there were 240 books. In June there were 60 books.',
        },
        {
          at: [-5, '20:32'],
          file: 'bieu-do-ha-anh-ban-2.txt',
          text: 'The chart shows how many books students borrowed from the school library in the first half of the year. Overall, borrowing rose until May and then dropped sharply in June.\nIn January 120 books were borrowed, and the number fell slightly during the Tet holiday. After that it went up every month. May was the busiest month with 240 books, twice as many as in January. In June only 60 books left the library, probably because the school year was over.',
        },
      ],
      grade: {
        score: 6,
        comment: 'Số liệu đúng hết nhưng mới là liệt kê. Thêm câu tổng quan và hai câu so sánh rồi nộp lại.',
        at: [-11, '21:50'],
        version: 1,
      },
    },
    {
      learner: 'hv-01',
      versions: [
        {
          at: [-8, '19:40'],
          text: 'The bar chart gives information about library books in six months. It is clear that May had the highest number while June had the lowest. The figure for May was 240, which was four times higher than June. Between February and May the number increased steadily from 90 to 240.',
        },
      ],
      grade: {
        score: 8,
        comment: 'Tổng quan rõ. "Four times as high as June" chính xác hơn. Cần thêm một câu về tháng Giêng.',
      },
    },
    {
      learner: 'hv-02',
      versions: [
        {
          at: [-6, '18:12'],
          file: 'library-chart-linh.txt',
          text: 'This chart compares the number of books that students took home each month. The most noticeable thing is the climb from February to May. Students borrowed 90 books in February but 240 in May. In contrast, June was very quiet with only 60 books, half of the January figure.',
        },
      ],
    },
    {
      learner: 'hv-04',
      versions: [
        {
          at: [-4, '16:55'],
          text: 'Overall, students read more when the exams are near. There were 150 books in March and 180 books in April. The number reached a peak in May. I think in June everybody went to the beach so they borrowed less books.',
        },
      ],
    },
    {
      learner: 'hv-06',
      versions: [
        {
          at: [-3, '22:08'],
          text: 'The graph illustrates library loans over a period of six months. Loans started at 120, dipped to 90, and then grew for three months in a row. The peak of 240 in May was followed by a sudden fall. June was the only month with fewer than 90 loans.',
        },
      ],
    },
    {
      learner: 'hv-08',
      versions: [
        {
          at: [-3, '17:26'],
          text: 'We can see six bars. The tallest bar is May and the shortest is June. From January to February the number go down a little, then it go up. April has more books than March. May has the most books of all months.',
        },
      ],
    },
    {
      learner: 'hv-10',
      versions: [
        {
          at: [-1, '07:18'],
          text: 'The chart is about books borrowed at school. To summarise, the library became busier until the end of May. Sixty more books were borrowed in May than in April. Sorry for the late work, I was in my hometown and there was no internet.',
        },
      ],
    },
  ],
  'way-noi-muon-den': [
    {
      learner: 'hv-01',
      versions: [
        {
          at: [-3, '20:50'],
          text: "where: Ha Giang, Ma Pi Leng pass\nhow: sleeper bus, then dad's old motorbike\nwho: dad + uncle Son\nwhy: clouds below the road, buckwheat flowers, no phone signal",
        },
      ],
    },
    {
      learner: 'hv-02',
      versions: [
        {
          at: [-2, '19:33'],
          text: 'Kyoto, in November\nfly to Osaka – 75 minutes by train\nwith my grandmother, she collects tea bowls\nred maple leaves, quiet gardens, try on a kimono',
        },
      ],
    },
    {
      learner: 'hv-06',
      versions: [
        {
          at: [-2, '21:02'],
          text: 'Con Dao island / small plane or night ferry / my two best friends after the exam / baby turtles going to the sea at midnight, volunteer for one week',
        },
      ],
    },
    {
      learner: 'hv-10',
      versions: [
        {
          at: [-1, '20:15'],
          text: 'place: Edinburgh\ntransport: two flights, very long!\ncompany: my cousin who studies there\nreasons: castle on a rock, the book festival, rain is fine for me',
        },
      ],
    },
  ],
  'a1-nong-trai': [
    {
      learner: 'hv-11',
      versions: [{ at: [-33, '19:20'], text: 'cow, duck, pig, hen, hors, sheep' }],
      grade: {
        score: 6,
        comment: 'Châu nhớ cả sáu bạn! Bạn ngựa còn thiếu chữ e ở đuôi: horse.',
        at: [-30, '17:05'],
      },
    },
    {
      learner: 'hv-12',
      versions: [
        { at: [-32, '20:02'], text: 'cow. dog. pig. duk. Hưng tô con vịt màu tím vì vịt thích màu tím.' },
      ],
      grade: {
        score: 4,
        comment: 'Cô rất thích con vịt tím. Còn hai bạn nữa đang đợi Hưng gọi tên.',
        at: [-30, '17:08'],
      },
    },
    {
      learner: 'hv-14',
      versions: [{ at: [-32, '18:47'], text: 'pig, cow, goat, duck, cat, hen' }],
      grade: {
        score: 6,
        comment: 'Quân viết thêm được cả goat ngoài bài học. Giỏi lắm!',
        at: [-30, '17:10'],
      },
    },
    {
      learner: 'hv-17',
      versions: [{ at: [-31, '19:15'], text: 'hen, pig, kow, sheep, duck' }],
      grade: {
        score: 5,
        comment: 'Chữ My viết tròn và đều. Con bò bắt đầu bằng chữ c nhé.',
        at: [-30, '17:12'],
      },
    },
    {
      learner: 'hv-19',
      versions: [{ at: [-31, '19:58'], text: 'duck, duck, duck, cow, pig, hen (con vẽ ba con vịt)' }],
      grade: {
        score: 4,
        comment: 'Ba con vịt là "three ducks". Lần tới Chi thử vẽ con cừu xem sao.',
        at: [-30, '17:15'],
      },
    },
  ],
  'a1-thoi-tiet': [
    {
      learner: 'hv-13',
      versions: [
        {
          at: [-2, '07:35'],
          text: 'Ngày 1: It is cloudy. Ngày 2: It is cloudy and windy. Ngày 3: It is sunny, yeah!',
        },
      ],
    },
    {
      learner: 'hv-16',
      versions: [
        { at: [-2, '20:10'], text: "It's rainy. It's rainy. It's rainy. Con muốn nắng để đá bóng." },
      ],
    },
    {
      learner: 'hv-21',
      versions: [{ at: [-1, '18:25'], text: 'Sunny. Windy – mũ của con bay mất. Rainy.' }],
    },
  ],
};

/** The phone reads `published` as well as `status`. */
type Published<T> = T & { readonly published: boolean };

/**
 * The finished records, each table keyed by the id that its rows also carry.
 */
export interface Coursework {
  /**
   * Holds the drafts too, with `published` false and no time of publishing.
   */
  readonly assignments: Readonly<Record<Assignment['id'], Published<Assignment>>>;
  /**
   * The latest version for each learner and assignment, under an id without a version number.
   */
  readonly submissions: Readonly<Record<Submission['id'], Submission>>;
  /**
   * Versions that were replaced by a later one, under the submission's id with `_v1`, `_v2` and so
   * on. The current version is not repeated here.
   */
  readonly submissionVersions: Readonly<Record<string, Submission>>;
  /**
   * At most one for each learner and assignment, drafts included; readers must look at `published`
   * before they show one to a learner.
   */
  readonly grades: Readonly<Record<Grade['id'], Published<Grade>>>;
}

/**
 * Gives the tasks of `WAY-01` and `A1-07`, and all the grades. That fits because the one class
 * with another teacher, `A3-02`, has no hand-ins.
 */
const teacher = 'demo-gv';

export function coursework(calendar: Calendar, files: Files): Coursework {
  const assignments = tasks.map((task): Published<Assignment> => {
    const { published, due } = task;
    // The builder is handed the task with its due moment as an ISO string, in the manner of a
    // filled-in form.
    const form = { ...task, dueAt: new Date(calendar.at(...due)).toISOString() };
    // The fields after the spread win over what the builder returns, so the score and the state
    // come from the task. `status` and `published` are both derived from the same moment and so
    // can't disagree. A draft gets no `publishedAtMs` key at all, rather than one that holds
    // undefined.
    return {
      id: task.id,
      ...buildCreateAssignment(form, task.classId === 'A3-02' ? 'gv-3' : teacher),
      maxScore: task.maxScore,
      status: published ? 'published' : 'draft',
      published: Boolean(published),
      ...(published && { publishedAtMs: calendar.at(...published) }),
    };
  });

  const submissions: Submission[] = [];
  const earlier: Submission[] = [];
  const grades: Published<Grade>[] = [];
  // Goes by `tasks` rather than by `handIns`, because the class of a submission is known only from
  // its task. A task without hand-ins adds nothing.
  for (const { id: assignmentId, classId } of tasks) {
    for (const { learner, versions, grade } of handIns[assignmentId] ?? []) {
      // Made without a version number, so all attempts of a learner at an assignment share it
      // until the older ones are renamed below.
      const id = submissionId(assignmentId, learner);
      const rows = versions.map(({ at, text, file }, index): Submission => {
        const version = index + 1;
        // Differs for each attempt, unlike the submission's id: the second one of `demo-hv-a` is
        // `way-bieu-do-demo-hv-a-2`.
        const attemptId = `${assignmentId}-${learner}-${version}`;
        const meta = { assignmentId, classId, studentUid: learner, attemptId };
        // A version with a file name has its text stored under a path made from `meta`, and the
        // submission takes the fields that `files.add` returns instead of the text. Without a file
        // name the text goes straight into the submission.
        const stored = file ? files.add(storagePath(meta, file), file, text) : { text };
        // The moment is set after the builder's fields, so it is the calendar's time that holds
        // and not one the builder may have put in.
        return {
          id,
          ...buildSubmissionWrite({ ...meta, ...stored }, learner, version),
          submittedAtMs: calendar.at(...at),
        };
      });
      // The last row is the current one. An entry with an empty list of versions has none, and
      // then no submission is added.
      const current = rows.at(-1);
      if (current) submissions.push(current);
      // The older rows need ids of their own, or they would overwrite each other in `byId`. With
      // two versions, the first is kept here with `_v1` at the end of its id and the second is the
      // submission.
      earlier.push(...rows.slice(0, -1).map((row) => ({ ...row, id: `${id}_v${row.version}` })));
      // A grade counts for the latest version unless it names another. `demo-hv-a` has two
      // versions of `way-bieu-do` and a grade for version 1, so the record keeps 1 while the
      // submission is at 2, which shows that the new version is still ungraded. As with
      // assignments, both marks of being published come from the one moment, and a draft has no
      // `publishedAtMs`.
      if (grade)
        grades.push({
          id: gradeId(assignmentId, learner),
          assignmentId,
          classId,
          studentUid: learner,
          version: grade.version ?? versions.length,
          score: grade.score,
          comment: grade.comment,
          status: grade.at ? 'published' : 'draft',
          published: Boolean(grade.at),
          byUid: teacher,
          ...(grade.at && { publishedAtMs: calendar.at(...grade.at) }),
        });
    }
  }
  // Of two rows with the same id the later one stays, without any error, so ids have to be unique
  // before they get here.
  const byId = <T extends { readonly id: string }>(rows: readonly T[]): Record<string, T> =>
    Object.fromEntries(rows.map((row) => [row.id, row]));
  return {
    assignments: byId(assignments),
    submissions: byId(submissions),
    submissionVersions: byId(earlier),
    grades: byId(grades),
  };
}
