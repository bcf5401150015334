import type { Page } from 'playwright-core';

const body = `
<sc-if value="{{ modalIsSessionView }}"><button type="button" onClick="{{ openEdit }}">Sửa</button></sc-if>
<sc-if value="{{ modalIsSession }}">
  <div data-no-dirty><label>Tìm <input></label></div>
  <label>Phòng <input value="{{ room }}" onInput="{{ onRoom }}"></label>
  <button type="button" tabindex="-1" onClick="{{ openEdit }}">Mục mới</button>
  <label>Ghi chú <input id="note"></label>
</sc-if>`;
const foot =
  '<sc-if value="{{ modalIsSession }}"><button type="button" onClick="{{ save }}">Lưu</button></sc-if>';
const opener =
  '<button id="open" type="button" onClick="{{ openView }}">Mở buổi học</button>' +
  '<button type="button" onClick="{{ openElsewhere }}">Mở ở trang khác</button>';

const logic = `
Component = class extends Component {
  renderVals() {
    // The two kinds of dialog are an area's, which a visitor would not have.
    if (globalThis.OEAuth) this.bringAreas();
    const { room = '' } = this.state;
    return {
      ...super.renderVals(),
      // The small form stands in the place of the real one.
      sessionForm: null,
      room,
      onRoom: ({ target }) => this.setState({ room: target.value }),
      openView: () => this.openModal('sessionView'),
      openEdit: () => this.openModal('session', () => { document.getElementById('note').value = 'Đã điền'; }),
      openElsewhere: () => {
        this.goPage('about')();
        this.openModal('session', () => { document.getElementById('note').value = 'Đã điền'; });
      },
      save: () => {
        globalThis.saved = () => this.setState({ saving: false });
        this.setState({ saving: true });
      },
    };
  }
  isSaving() { return Boolean(this.state.saving) || super.isSaving(); }
};`;

/** Gives the portal's dialog two small forms, one of which leads to the other, whatever its own features bring. */
export async function addDialogForms(page: Page): Promise<void> {
  await page.route(/\/lms\/$/, async (route) => {
    const html = await (await route.fetch()).text();
    const changed = html
      .replace(/(?=<\/div>\s*<footer class="mdl-foot">)/, body)
      .replace('<footer class="mdl-foot">', `$&${foot}`)
      .replace('<div class="ql-page">', `$&${opener}`)
      .replace('var Component=Page.Component;', (end) => end + logic);
    await route.fulfill({ contentType: 'text/html; charset=utf-8', body: changed });
  });
}
