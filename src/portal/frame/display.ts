import { text, trimmed } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { Material, ProgramId } from '../../records';
import type { Portal } from '../portal';

type Titled = Partial<Row<Material>> & { readonly sourceNote?: string };

/** Imported files carry their origin in their name, such as `google_1AbC…`; people never see that. */
const sourceCode = /^(google|url|folder)_[\w-]{8,}$/;
const sourcePrefix = /^(google|url|folder)_([\w-]+?__|[a-zA-Z\d-]+_)/;

/** How records are named on every screen: never by a uid or by a code of the store. */
export const methods = {
  /** A programme's name without its ending, such as " - 48 buổi". */
  progName(id: ProgramId | null | undefined): string {
    const name = globalThis.OE_PROGRAMS?.find((program) => program.id === id)?.name ?? text(id);
    return name
      .replace(/\s*[-–]\s*\d+\s*bu(?:ổ|o)i\s*$/iu, '')
      .replace(/ {2,}/g, ' ')
      .trim();
  },

  /** Some lines of the course plans end in "tại" ("at") with no link after it; says that the link is missing. */
  tidyText(value: string): string {
    return value.replace(/(^|[^\p{L}\d])(tại|tai)[ \t]*$/gmu, '$& (chưa có liên kết)');
  },

  learnerLine(
    this: Portal,
    row: { readonly unit?: unknown; readonly sb?: unknown } | null | undefined,
  ): string {
    const rules = globalThis.OELmsView;
    return this.tidyText(rules ? rules.learnerSessionLine(row) : text(row?.sb));
  },

  dayLabel(ms: number | null | undefined): string {
    return ms ? new Date(ms).toLocaleDateString('vi-VN', { timeZone: 'Asia/Ho_Chi_Minh' }) : '';
  },

  matTitle(this: Portal, material: Titled): string {
    const title = trimmed(material.title);
    const isShown = title !== '' && !sourceCode.test(title);
    return isShown ? title : this.fileName(material) || 'Tài liệu chưa đặt tên';
  },

  fileName(material: Titled): string {
    const path = text(material.fileName) || text(material.sourceNote);
    return (path.split(/[/\\]/).at(-1) ?? '').replace(sourcePrefix, '').trim();
  },

  learnerMatTitle(this: Portal, material: Titled): string {
    const title = this.matTitle(material);
    const rules = globalThis.OESessionContent;
    if (!rules) return title;
    const file = this.fileName(material);
    const kindLabel = globalThis.OEMaterials?.kindLabel ?? globalThis.OESessions?.kindLabel;
    return (
      rules.audienceCopy(title).learner ||
      (file !== title && rules.audienceCopy(file).learner) ||
      text(kindLabel?.(material.kind))
    );
  },

  sessionItemLabel(no: unknown): string {
    const rules = globalThis.OESessions;
    if (rules) return rules.sessionItemLabel(no);
    if (text(no) === '') return 'Buổi học';
    return /^\d+$/.test(text(no)) ? `Buổi ${no}` : 'Bổ trợ';
  },

  /** The value of the input with this id. Most inputs are not bound to the state. */
  val(id: string): string {
    const field = document.getElementById(id);
    return field && 'value' in field ? text(field.value) : '';
  },
};
