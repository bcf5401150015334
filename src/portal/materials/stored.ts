import type { DataOperations, Row } from '../../provider/contract';
import type { Material } from '../../records';

/** The material as it stands now: the store's search finds one by its id. */
export async function storedMaterial(data: DataOperations, id: Material['id']): Promise<Row<Material>> {
  const material = (await data.listMaterialsPage({ q: id })).rows.find((row) => row.id === id);
  if (!material) throw new Error('Không tìm thấy học liệu.');
  return material;
}
