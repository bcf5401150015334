/*
 * Serves the website's content to visitors and lets administrators list, save and illustrate it. A
 * save checks the key, the status and the data, then writes the item and its audit entry in one
 * transaction, together with the public index of hidden built-in items where that changes. Files
 * go into the bucket under site/, and the address handed back for them is what siteImageBlob later
 * turns into a bucket path again.
 */
import { entryOf, list, mapped, type Unread } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { SiteContent } from '../../records';
import type { SiteItemInput } from '../contract';
import type { Cloud } from './core/cloud';
import { loaded, refuseWith, unavailable } from './core/errors';
import type { Room } from './core/operations';
import { Visit } from './platform/visit';

const wrongKey = 'Mã nội dung không hợp lệ.';
/**
 * A key becomes part of a document id and of a storage path, so slashes and underscores are kept
 * out, as are empty keys and those over 40 characters.
 */
const isKey = (key: unknown) => /^[a-z0-9-]{1,40}$/.test(text(key));
const statuses: readonly SiteContent['status'][] = ['draft', 'published', 'archived'];

const pdf = 'application/pdf';
/**
 * Read in both directions: the type gives the ending on upload, and the ending gives the type back
 * in siteImageBlob. The endings must therefore stay distinct.
 */
const extensions = { 'image/png': 'png', 'image/jpeg': 'jpg', 'image/webp': 'webp', [pdf]: 'pdf' };
const largestUpload = 5 * 1024 * 1024;

/**
 * Looked up at each call, so the module may be loaded after this one.
 */
const contentRules = () => loaded(globalThis.OESiteContent, 'Chưa tải module nội dung website.');

/**
 * Gives back the data as the rules return it, not as it was sent, and throws when a check fails.
 */
function checkedData(type: string, key: string, data: unknown): Unread {
  const rules = contentRules();
  if (type !== 'facts') {
    refuseWith(rules.checkData(type, data));
    return rules.clean(type, data);
  }
  if (key === 'contact') {
    refuseWith(rules.checkContact(data));
    return rules.contactFor(data);
  }
  // Facts have only the keys contact and public. This also keeps a save from replacing the index,
  // which is stored as facts under the key hidden.
  if (key !== 'public') throw new Error(wrongKey);
  return mapped(rules.factsFor(data), ({ verified, evidence }) => {
    if (verified && !trimmed(evidence)) throw new Error('Mục bật công bố cần ghi căn cứ xác nhận.');
    return { verified, evidence: evidence.slice(0, 300) };
  });
}

/**
 * Returns the message to show, or null when the file may go up. A docpage takes only PDF, a docset
 * takes PDF or an image, and other types take only images. The limit is 5,242,880 bytes, and a
 * file of exactly that size passes.
 */
function uploadFault(type: string, key: string, file: File): string | null {
  const takesPdf = type === 'docset' || type === 'docpage';
  const fits = file.type === pdf ? takesPdf : type !== 'docpage' && entryOf(extensions, file.type);
  if (!fits) return takesPdf ? 'Tệp cần là PDF.' : 'Ảnh cần là PNG, JPG hoặc WEBP.';
  if (file.size > largestUpload) return 'Ảnh tối đa 5 MB.';
  return /^[a-z]+$/.test(text(type)) && isKey(key) ? null : wrongKey;
}

export function website(cloud: Cloud) {
  return {
    async publicSiteContent() {
      if (!cloud.state.isBound) throw unavailable();
      const { siteContent } = cloud.database(new Visit(''));
      return siteContent.equal({ status: 'published' }).all(200);
    },

    async adminSiteContent() {
      return cloud.needAdmin('Chỉ quản trị xem nội dung website.').siteContent.all(500);
    },

    async saveSiteContent(input: Partial<SiteItemInput>) {
      const db = cloud.needAdmin('Chỉ quản trị sửa nội dung website.');
      const [type, key, wanted] = [text(input.type), text(input.key), input.status || 'draft'];
      if (!isKey(key)) throw new Error(wrongKey);
      if (!statuses.includes(wanted)) throw new Error('Trạng thái không hợp lệ.');
      // Facts are stored as published whatever status was asked for.
      const status = type === 'facts' ? 'published' : wanted;
      const data = checkedData(type, key, input.data);
      const item = db.siteContent.doc(`${type}__${key}`);
      // Visitors read only what is published, so a public index names the built-in items that were taken down.
      const index = db.siteContent.doc('facts__hidden');
      const isIndexed =
        input.builtin === true && type !== 'facts' && !entryOf(contentRules().TYPES, type)?.page;
      // A retry finds it, and must not undo what a colleague has saved since the first try.
      const receipt = input.opId ? db.auditLog.doc(input.opId) : db.auditLog.newDoc();

      // With an opId a second call finds the receipt and writes nothing; without one each call is
      // a save of its own. Reading the index inside the transaction keeps two saves at once from
      // losing each other's ids.
      await db.transaction(async (transaction) => {
        if (await transaction.read(receipt)) return;
        const hidden = isIndexed ? list((await transaction.read(index))?.data?.ids) : [];
        transaction.set(item, {
          type,
          key,
          status,
          data,
          order: Number(input.order) || 0,
          ...db.signature(),
        });
        transaction.set(receipt, db.auditEntry('siteContentSave', { contentId: item.id, status }));
        const hides = status !== 'published';
        // Nothing to do when the index already agrees. With [a] stored, taking b down makes it [a,
        // b], and publishing b again makes it [a].
        if (!isIndexed || hidden.includes(item.id) === hides) return;
        const ids = hides ? [...hidden, item.id] : hidden.filter((id) => id !== item.id);
        const record = { type: 'facts', key: 'hidden', status: 'published', data: { ids }, order: 0 };
        transaction.set(index, { ...record, ...db.signature() });
      });
      return { id: item.id, status };
    },

    async uploadSiteImage(type, key, file) {
      cloud.needAdmin('Chỉ quản trị tải ảnh website.');
      const bucket = cloud.needBucket();
      refuseWith(file ? uploadFault(type, key, file) : 'Chưa chọn ảnh.');
      // The time in the name gives a later upload a path of its own, so addresses already in use
      // keep showing the earlier file.
      const path = `site/${type}/${key}/${Date.now().toString(36)}.${entryOf(extensions, file.type)}`;
      await bucket.upload(path, file, file.type);
      // Without its token the address obeys the storage rules, which show visitors only what is published.
      const [address] = (await bucket.address(path)).split('?');
      return { url: `${address}?alt=media`, path };
    },

    async siteImageBlob(url) {
      cloud.needAdmin('Chỉ quản trị.');
      // Takes the encoded path out of the address: /o/site%2Fnews%2Fmay%2Fx1.png?alt=media gives
      // site%2Fnews%2Fmay%2Fx1.png, decoded below to site/news/may/x1.png. Anything outside site/
      // is refused.
      const [, encoded] = /\/o\/(site%2F[^?]+)/.exec(text(url)) ?? [];
      if (!encoded) throw new Error('Không phải ảnh website.');
      const bytes = await cloud.needBucket().bytes(decodeURIComponent(encoded));
      const [type] = Object.entries(extensions).find(([, ending]) => encoded.endsWith(`.${ending}`)) ?? [];
      return cloud.files.rememberBlob(bytes, type);
    },
  } satisfies Room;
}
