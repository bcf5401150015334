/*
 * Supplies the news page with its filter, its list of items and the full articles behind them. An
 * item joins the other two by key: `catKey` repeats a `key` of `NEWS_CATS`, and `art` names an
 * entry of `ARTICLES`. Six items share three articles, two to each; 'n3' and 'n4', for example,
 * both open 'stem'. No item carries 'all', which stands for the unfiltered list. Match on
 * `catKey`, not on the words: a guide shows 'Cẩm nang', while its filter reads 'Cẩm nang cho phụ
 * huynh'. The items are written newest first, and their dates are day-first text that would not
 * sort correctly as strings.
 */
import type { Article, NewsItem } from '../../../rules/website/content/set';
import { mint, navy } from './tones';

/** The filter of the news page. */
export const NEWS_CATS = [
  { key: 'all', label: 'Tất cả' },
  { key: 'event', label: 'Sự kiện' },
  { key: 'guide', label: 'Cẩm nang cho phụ huynh' },
  { key: 'notice', label: 'Thông báo' },
  { key: 'student', label: 'Học viên Quilo' },
] as const;

/** Two items may lead to one article, so a title must fit the whole of it. */
export const NEWS_LIST: readonly NewsItem[] = [
  {
    id: 'n1',
    art: 'rvk',
    cat: 'Cẩm nang',
    catKey: 'guide',
    date: '28.07.2026',
    accent: navy.accent,
    slot: 'news-rvk-axes',
    title: 'Đọc báo cáo RVK: 6 trục năng lực nghĩa là gì?',
  },
  {
    id: 'n2',
    art: 'campus12',
    cat: 'Thông báo',
    catKey: 'notice',
    date: '25.07.2026',
    accent: mint.accent,
    slot: 'news-campus12-opening',
    title: 'Khai giảng cơ sở thứ 12 tại Thủ Đức',
  },
  {
    id: 'n3',
    art: 'stem',
    cat: 'Học viên Quilo',
    catKey: 'student',
    date: '22.07.2026',
    accent: mint.accent,
    slot: 'news-boat-team',
    title: '“It works!”: chiếc thuyền chìm hai lần của nhóm Gia Bảo',
  },
  {
    id: 'n4',
    art: 'stem',
    cat: 'Sự kiện',
    catKey: 'event',
    date: '19.07.2026',
    accent: mint.accent,
    slot: 'news-project-day',
    title: 'Ngày hội dự án: 42 chiếc thuyền giấy biết nói',
  },
  {
    id: 'n5',
    art: 'rvk',
    cat: 'Cẩm nang',
    catKey: 'guide',
    date: '10.07.2026',
    accent: navy.accent,
    slot: 'news-rvk-evening',
    title: 'Con mang báo cáo về, tối nay ba mẹ nên hỏi gì?',
  },
  {
    id: 'n6',
    art: 'campus12',
    cat: 'Thông báo',
    catKey: 'notice',
    date: '06.07.2026',
    accent: mint.accent,
    slot: 'news-campus12-visit',
    title: 'Quilo Thủ Đức mời hàng xóm vào xem lớp học mới',
  },
];

/**
 * The keys are what `art` holds in `NEWS_LIST`, so renaming one means changing both items that
 * point to it. Each article repeats the title and date of one of its items, 'stem' those of 'n4',
 * and nothing links the copies. Spreading a tone fills in `soft` and `accent`. The `facts` restate
 * figures from the text and must move with it: in 'stem' the boat sinks at the third marble, sinks
 * again, then holds the tenth, which gives the facts of 10 marbles and 3 tries, and the two
 * sinkings in the title of 'n3'.
 */
export const ARTICLES = {
  stem: {
    cat: 'Sự kiện',
    date: '19.07.2026',
    ...mint,
    image: './assets/images/article-stem.svg',
    imageCredit: '',
    imageHref: '',
    title: 'Ngày hội dự án: 42 chiếc thuyền giấy biết nói',
    lead: 'Đề bài rất ngắn: gấp một chiếc thuyền chở được mười viên bi, rồi nói bằng tiếng Anh vì sao nó nổi.',
    body: [
      'Sáng Chủ nhật, các nhóm Adventure và Discovery mang thuyền đến bên ba chậu nước lớn. Trước khi thả, mỗi nhóm phải đoán: “Our boat can carry… because…”. Đoán sai không sao, miễn là sau đó giải thích được chuyện gì đã xảy ra.',
      'Thuyền của nhóm Gia Bảo chìm ngay viên bi thứ ba. Các em gấp đáy rộng hơn, lại chìm vì giấy thấm nước. Lần cuối, cả nhóm miết sáp màu lên thân thuyền. Viên bi thứ mười nằm yên, Gia Bảo quay xuống hét “It works!” trước cả khi cô kịp hỏi.',
      'Điều giáo viên ghi lại hôm đó không phải là thuyền nào chở được nhiều nhất. Đó là những câu các em tự nghĩ ra khi cần: “It’s too heavy on this side”, “Let’s try again”. Không câu nào trong số ấy có trên phiếu bài tập.',
    ],
    facts: [
      '42 chiếc thuyền được thả',
      '10 viên bi là đích của mỗi nhóm',
      '3 lần thử cho mỗi thiết kế',
      '1 câu bắt đầu bằng “because”',
    ],
  },
  rvk: {
    cat: 'Cẩm nang',
    date: '28.07.2026',
    ...navy,
    image: './assets/images/article-rvk.svg',
    imageCredit: '',
    imageHref: '',
    title: 'Đọc báo cáo RVK: 6 trục năng lực nghĩa là gì?',
    lead: 'Báo cáo có sáu thanh và một đoạn nhận xét. Ba mẹ chỉ cần mười phút để biết con đang mạnh ở đâu và tối nay nên hỏi con điều gì.',
    body: [
      'Sáu trục là: phát âm; từ vựng chủ động; độ trôi chảy khi nói; nghe hiểu; đọc và viết; thái độ và chuyên cần. Từ vựng chủ động là những từ con tự dùng được, không phải những từ con nhận ra khi nhìn thấy. Vì vậy trục này thường thấp hơn ba mẹ mong, và đó là chuyện bình thường.',
      'Hãy so con với chính con ở lần báo cáo trước, đừng so với bạn cùng lớp. Một thanh đứng yên trong khi thanh khác tăng thường nghĩa là con đang dồn sức vào phần mới. Nếu cùng một thanh giảm hai lần liền, hãy nhắn giáo viên chủ nhiệm; đó là lúc nên hỏi.',
      'Tối nay, thay cho câu “Sao chỗ này thấp thế?”, ba mẹ thử hỏi: “Phần nào con thấy dễ hơn tháng trước?” Rồi đọc dòng việc ở nhà trong nhận xét và chọn đúng một việc, làm mười phút mỗi ngày. Một việc làm đều có ích hơn sáu việc bỏ dở.',
    ],
    facts: [
      '6 trục năng lực',
      '10 phút để đọc hết báo cáo',
      '2 lần giảm liền thì nên hỏi giáo viên',
      '1 việc ở nhà mỗi ngày là đủ',
    ],
  },
  campus12: {
    cat: 'Thông báo',
    date: '25.07.2026',
    ...mint,
    image: './assets/images/article-campus12.svg',
    imageCredit: '',
    imageHref: '',
    title: 'Khai giảng cơ sở thứ 12 tại Thủ Đức',
    lead: 'Trước buổi học đầu tiên, Quilo Thủ Đức mở cửa cho các gia đình trong khu phố vào ngồi thử ghế, xem thử sách và gặp thầy cô.',
    body: [
      'Trẻ em ở Thủ Đức không còn phải qua cầu vào trung tâm thành phố để học cùng chương trình. Cơ sở mới dạy đủ bốn chặng, dùng chung sách, bài kiểm tra và cách viết nhận xét với các cơ sở khác. Con chuyển từ nơi khác về sẽ học tiếp đúng buổi đang dở.',
      'Trong tuần mở cửa, mỗi phòng học là một trạm nhỏ: phòng hát cho các bé mẫu giáo, phòng đọc truyện cho tiểu học, phòng hỏi đáp cho các anh chị sắp thi. Ba mẹ có thể ngồi cuối lớp, xem giáo viên sửa lỗi cho trẻ như thế nào.',
      'Sau ngày khai giảng 25.07, lịch của từng lớp được đưa lên cổng học viên. Gia đình đã có con học ở cơ sở khác và muốn chuyển về gần nhà, hãy báo học vụ nơi con đang học để giữ nguyên kết quả và cấp độ.',
    ],
    facts: [
      'Cơ sở thứ 12 của Quilo',
      'Khai giảng ngày 25.07.2026',
      'Đủ 4 chặng, từ mẫu giáo đến IELTS',
      'Chuyển cơ sở vẫn học tiếp đúng cấp',
    ],
  },
} satisfies Readonly<Record<string, Article>>;
