/** The accounts of the seed data, for developers. The folder for hosting is built without this file. */
import type { SeedAccount } from '../contract';

/**
 * The accounts below carry no password of their own. The string annotation keeps the literal value
 * out of the type that importers see.
 */
export const seedPassword: string = 'bravo5876';

/**
 * Records refer to these accounts by uid: the tests of the record writes sign in as demo-gv and
 * mark demo-hv-a and demo-hv-b. Changing a uid here means changing it there too.
 */
export const seedAccounts: readonly SeedAccount[] = [
  {
    uid: 'demo-admin',
    email: 'quan-tri@quilo.example',
    role: 'admin',
    roleLabel: 'Quản trị',
    name: 'Phan Thanh Hương',
    area: 'Quản trị trung tâm',
  },
  {
    uid: 'demo-gv',
    email: 'giao-vien@quilo.example',
    role: 'gv',
    roleLabel: 'Giáo viên',
    name: 'Lê Thu Giang',
    area: 'Cổng giáo viên',
  },
  {
    uid: 'demo-hv-a',
    email: 'hoc-vien-a@quilo.example',
    role: 'hv',
    roleLabel: 'Học viên',
    name: 'Trần Hà Anh',
    area: 'Cổng học viên',
  },
  {
    uid: 'demo-hv-b',
    email: 'hoc-vien-b@quilo.example',
    role: 'hv',
    roleLabel: 'Học viên (con 2)',
    name: 'Trần Minh Khôi',
    area: 'Cùng lớp WAY-01',
  },
  {
    uid: 'demo-ph',
    email: 'phu-huynh@quilo.example',
    role: 'ph',
    roleLabel: 'Phụ huynh',
    name: 'Nguyễn Thu Hà',
    area: 'Cổng phụ huynh',
  },
];
