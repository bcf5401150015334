/** A room is typed by its name. Sessions of one catalogued room clash, so the name must find that room. */
import { collapsed, fold, text } from '../../../common/text';
import type { ClassPlace } from '../../../provider/contract';
import { allPages } from '../../model/all-pages';
import { refuse, type Saving } from '../editor';

const nameKey = (name: unknown) => fold(collapsed(name));

/** The catalogue's room of that name, in this campus where several have one. Null for a text of one's own. */
export async function roomNamed(
  { read }: Pick<Saving, 'read'>,
  typed: string,
  campusId: unknown,
): Promise<ClassPlace | null> {
  if (!typed) return null;
  const [rooms, campuses] = await Promise.all([
    allPages((position) => read('listCatalogPage', { kind: 'room', ...position })),
    allPages((position) => read('listCatalogPage', { kind: 'campus', ...position })),
  ]);
  const places = rooms.map((room): ClassPlace => {
    const campusLabel = text(campuses.find(({ id }) => id === room.campusId)?.name);
    return { roomId: room.id, campusId: room.campusId, room: room.name, campusLabel };
  });
  const isMeant = ({ room, campusLabel }: ClassPlace) =>
    [room, `${campusLabel} · ${room}`].map(nameKey).includes(nameKey(typed));
  const found = places.filter(isMeant);
  const place = found.length > 1 ? found.find((one) => one.campusId === campusId) : found[0];
  if (found.length > 1 && !place) {
    const [example] = found;
    refuse(
      `Nhiều cơ sở có phòng tên này. Ghi kèm cơ sở, ví dụ: ${example?.campusLabel} · ${example?.room}`,
      'room',
    );
  }
  return place ?? null;
}
