import type { DataOperations, Row } from '../../provider/contract';
import type { Material } from '../../records';

/** The material as it stands now: the store's search finds one by its id. */
export async function storedMaterial(
  data: DataOperations,
  id: Material['id'],
): Promise<Row<Material> | undefined> {
  return (await data.listMaterialsPage({ q: id })).rows.find((row) => row.id === id);
}
