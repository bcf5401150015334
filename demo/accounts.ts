/*
 * Builds the login accounts of the demo centre and the office's list of persons. `users` puts a
 * plain record for each account, teacher, learner and parent into one map, then replaces records
 * in further passes: children take over their parent's address and contact, and whoever still
 * lacks a contact gets one. That order matters, because a filled `emergencyContact` is what makes
 * the last pass skip somebody. `people` needs the finished accounts, since its linked rows copy
 * phone and uid from them. Each of the two functions has a single source of draws, so the order of
 * its calls decides who gets which value.
 */
import { isStaffRole } from '../src/common/centre/staff-role';
import { fold } from '../src/common/text';
import { twoDigits } from '../src/common/words';
import type { ClassRecord, Enrollment, Person, Role, User } from '../src/records';
import type { Calendar } from './calendar';
import { demoChildren, parents } from './families';
import { type Account, accounts, directory, learners, type Someone, teachers } from './people';
import { type Draws, draws } from './random';

/**
 * Street and ward stand in one string, so that a single pick cannot pair a street with the wrong
 * ward.
 */
const streets = [
  'phố Trần Thái Tông, phường Cầu Giấy',
  'phố Xuân Thủy, phường Cầu Giấy',
  'phố Dịch Vọng Hậu, phường Cầu Giấy',
  'đường Nguyễn Khánh Toàn, phường Nghĩa Đô',
  'phố Nguyễn Văn Huyên, phường Nghĩa Đô',
  'đường Hoàng Quốc Việt, phường Nghĩa Đô',
  'phố Trung Kính, phường Yên Hòa',
  'phố Vũ Phạm Hàm, phường Yên Hòa',
  'phố Nguyễn Ngọc Vũ, phường Yên Hòa',
  'phố Chùa Láng, phường Láng',
  'phố Nguyễn Chí Thanh, phường Láng',
  'phố Phạm Ngọc Thạch, phường Kim Liên',
  'phố Xã Đàn, phường Kim Liên',
  'phố Lò Đúc, phường Hai Bà Trưng',
  'phố Bạch Mai, phường Bạch Mai',
  'phố Lê Thanh Nghị, phường Bạch Mai',
  'phố Minh Khai, phường Vĩnh Tuy',
] as const;

/** Given names of the fathers and mothers whom the office may call; the family name comes from the learner. */
const fathers = [
  'Văn Hải',
  'Đức Thịnh',
  'Quang Vinh',
  'Hồng Sơn',
  'Mạnh Hùng',
  'Trọng Tấn',
  'Việt Cường',
  'Xuân Hòa',
  'Anh Dũng',
  'Công Minh',
  'Ngọc Sơn',
  'Thế Anh',
  'Duy Khánh',
  'Bá Thành',
  'Hoàng Hiệp',
  'Tiến Dũng',
  'Minh Tuấn',
  'Quốc Trung',
  'Hải Long',
  'Đình Quý',
  'Văn Kiên',
  'Thanh Tùng',
  'Đăng Ninh',
  'Chí Công',
  'Phú Quang',
  'Gia Lâm',
  'Trung Đức',
  'Sỹ Đạt',
  'Văn Thắng',
  'Hữu Bình',
  'Khắc Hiếu',
  'Đức Mạnh',
  'Tuấn Nghĩa',
  'Viết Lâm',
  'Ngọc Khải',
  'Hoài Nam',
];
/**
 * Full names, unlike the fathers': a Vietnamese wife keeps her own family name, so nothing is
 * taken from the learner's.
 */
const mothers = [
  'Đinh Thị Hồng Nhạn',
  'Phạm Thúy Hằng',
  'Lưu Thị Thu Hiền',
  'Nguyễn Diệu Linh',
  'Trần Thị Hải Vân',
  'Tạ Thị Quỳnh Nga',
  'Bùi Thanh Huyền',
  'Vũ Thị Tuyết Mai',
  'Lê Thị Cẩm Vân',
  'Đỗ Hồng Hạnh',
  'Hoàng Thị Thùy Dung',
  'Nguyễn Thị Lan Anh',
  'Phan Thị Ngân Hà',
  'Cao Thị Minh Huệ',
  'Ngô Kiều Trang',
  'Đặng Thị Thu Phương',
  'Trịnh Thị Yến',
  'Mai Thị Ngọc Ánh',
  'Dương Thanh Thủy',
  'Lê Thị Hoàng Yến',
  'Nguyễn Thị Kim Chi',
  'Tô Thị Hương Giang',
  'Phùng Thị Thanh Tâm',
  'Hồ Thị Bảo Uyên',
  'Vương Thị Thu Hoài',
  'Trần Mỹ Hạnh',
  'Lý Thị Như Quỳnh',
  'Đoàn Thị Hải Yến',
  'Chu Thị Thanh Bình',
  'Nghiêm Thu Thảo',
  'Phạm Thị Vân Khánh',
  'Lại Thị Hồng Phúc',
  'Nguyễn Ngọc Diễm',
  'Quách Thị Thanh Loan',
  'Bạch Thị Hường',
  'Vũ Thị Ánh Nguyệt',
];

/** No Vietnamese network has numbers that begin with 095, so nobody's phone rings. */
function phone(random: Draws): string {
  // The last part is padded, so a draw of 4217 becomes 004217 and the number keeps its ten digits.
  return `095${random.between(2, 9)}${String(random.between(0, 999_999)).padStart(6, '0')}`;
}

/** The birthday falls so that the age is right on the day of the build. */
function birthDate(age: number, today: string, random: Draws): string {
  // No day goes beyond 28, so the date exists in any month, February included.
  const [month, day] = [random.between(1, 12), random.between(1, 28)].map(twoDigits);
  // A birthday still ahead this year takes one more year off: with today on 06-10 of 2030, age 16
  // and a drawn 09-02, the year is 2030 - 16 - 1 = 2013. Comparing the strings works because both
  // sides are two-digit month and day. A birthday today counts as reached.
  const year = Number(today.slice(0, 4)) - age - (`${month}-${day}` > today.slice(5) ? 1 : 0);
  return `${year}-${month}-${day}`;
}

function address(random: Draws): string {
  const alley = random.between(0, 2) ? ` ngõ ${random.between(3, 240)}` : '';
  return `Số ${random.between(2, 180)}${alley} ${random.pick(streets)}, Hà Nội`;
}

const addressWord = { male: 'Anh', female: 'Chị' } as const;
const relationWord = { male: 'Bố', female: 'Mẹ' } as const;

const everyLearner: readonly Someone[] = Object.values(learners).flat();

/** The accounts of the whole centre. Children share the address and the contact of the parent who has an account. */
export function users(
  calendar: Calendar,
  classes: Readonly<Record<string, ClassRecord>>,
  enrollments: Readonly<Record<string, Enrollment>>,
): Record<User['uid'], User> {
  const random = draws(2609);
  // Teachers get their classes from the staff list of the class, every other role from active
  // enrolments. Without a match the list is empty.
  const classesOf = (uid: string, role: Role): string[] => {
    if (role === 'gv')
      return Object.values(classes).flatMap((row) => (row.staffUids.includes(uid) ? [row.code] : []));
    return Object.values(enrollments).flatMap((row) =>
      row.uid === uid && row.status === 'active' ? [row.classId] : [],
    );
  };
  // The empty `emergencyContact` means "not filled yet"; the last pass below relies on it.
  const record = (person: Someone, role: Role, email: string): User => ({
    uid: person.uid,
    role,
    name: person.name,
    email,
    active: true,
    classes: classesOf(person.uid, role),
    phone: phone(random),
    birthDate: birthDate(person.age, calendar.today, random),
    address: address(random),
    gender: person.gender,
    emergencyContact: '',
    synthetic: true,
  });
  const mail = ({ name }: Someone) => `${fold(name).replace(/ /g, '.')}@quilo.example`;

  const all = new Map<User['uid'], User>();
  // Setting a uid again replaces the record but keeps its place in the map, so each pass builds on
  // what the earlier ones stored.
  const keep = (user: User): void => void all.set(user.uid, user);
  for (const account of accounts) keep(record(account, account.role, account.email));
  for (const teacher of teachers)
    keep({ ...record(teacher, 'gv', mail(teacher)), programIds: teacher.programIds });
  for (const learner of everyLearner) keep(record(learner, 'hv', mail(learner)));
  for (const parent of parents) keep(record(parent, 'ph', mail(parent)));

  const families = [{ ...demoParent(), children: demoChildren }, ...parents];
  for (const parent of families) {
    const home = all.get(parent.uid);
    for (const uid of parent.children) {
      // Read afresh from the map, so a child listed under two parents ends up with the address and
      // contact of the later one.
      const child = all.get(uid);
      const contact = `${relationWord[parent.gender]}: ${parent.name} – ${home?.phone}`;
      if (home && child) keep({ ...child, address: home.address, emergencyContact: contact });
    }
    if (home) keep({ ...home, selectedStudentUid: parent.children[0] });
  }
  // Everybody else: a learner's father or mother, an adult's husband, wife, brother or sister.
  const names = { fathers: [...fathers], mothers: [...mothers] };
  for (const user of [...all.values()]) {
    if (user.emergencyContact) continue;
    // A teacher who comes with a contact keeps it and uses up no name from the lists.
    const abroad = teachers.find(({ uid }) => uid === user.uid)?.contact;
    if (abroad) {
      keep({ ...user, emergencyContact: abroad });
      continue;
    }
    const family = user.name.split(' ')[0];
    // The longer list gives the next name, and a tie goes to the men. From 36 and 36 that makes
    // man, woman, man and so on, each name used once. Together they cover 72 contacts; an empty
    // list would yield `undefined` as the name, so lengthen both lists before adding many
    // accounts.
    const man = names.fathers.length >= names.mothers.length;
    const name = man ? `${family} ${names.fathers.shift()}` : names.mothers.shift();
    const gender = man ? 'male' : 'female';
    const word = user.role === 'hv' ? relationWord[gender] : addressWord[gender];
    keep({ ...user, emergencyContact: `${word}: ${name} – ${phone(random)}` });
  }
  const demoTeacher = all.get('demo-gv');
  // These are the programmes of A1-07 and WAY-01, the classes that `classPlans` gives this
  // teacher; keep the two in step.
  if (demoTeacher) keep({ ...demoTeacher, programIds: ['P04', 'P16'] });
  return Object.fromEntries(all);
}

/**
 * `linked` calls this while the module loads, so without a parent among the accounts the import
 * itself fails.
 */
function demoParent(): Account {
  const parent = accounts.find(({ role }) => role === 'ph');
  if (!parent) throw new Error('The demo needs a parent account');
  return parent;
}

/** Linked records: the staff, the parents with an account and the kindergarten's children. */
const linked: readonly (readonly [Person['kind'], readonly Someone[]])[] = [
  ['staff', [...accounts.filter(({ role }) => isStaffRole(role)), ...teachers]],
  ['hv', [...accounts.filter(({ role }) => role === 'hv'), ...(learners['KA-03'] ?? [])]],
  ['ph', [demoParent(), ...parents]],
];

/** A learner who moved to another city: kept for the certificates, hidden from the pickers. */
const archivedName = 'Lê Tấn Phát';

/**
 * Ids are handed out in the order of the rows, counted per kind: the second learner becomes
 * `cm-hv-002`. Other demo tables name such ids, so a new name in the directory must go where it
 * does not shift the ones in use.
 */
export function people(accountsOfCentre: Readonly<Record<User['uid'], User>>): Record<Person['id'], Person> {
  const random = draws(1975);
  const counts = { staff: 0, hv: 0, ph: 0 };
  const prefix = { staff: 'cm-st', hv: 'cm-hv', ph: 'cm-ph' };
  const record = (kind: Person['kind'], name: string, account?: User): Person => {
    counts[kind] += 1;
    // Without an account the person gets a drawn phone and an empty `authUid`; a linked person
    // repeats the phone of the account.
    return {
      id: `${prefix[kind]}-${String(counts[kind]).padStart(3, '0')}`,
      kind,
      name,
      nameNoMark: fold(name),
      phone: account?.phone ?? phone(random),
      authUid: account?.uid ?? '',
      archived: name === archivedName,
      byUid: 'demo-admin',
    };
  };
  const rows = [
    ...directory.hv.map((name) => record('hv', name)),
    ...directory.ph.map((name) => record('ph', name)),
    ...linked.flatMap(([kind, persons]) =>
      persons.map(({ uid, name }) => record(kind, name, accountsOfCentre[uid])),
    ),
  ];
  return Object.fromEntries(rows.map((row) => [row.id, row]));
}
