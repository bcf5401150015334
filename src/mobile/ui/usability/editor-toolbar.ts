/** Short forms, and lists with their own way of saving, do without a toolbar. */
const withoutToolbar = new Set([
  'attendance',
  'unenroll',
  'familyApprove',
  'familyRevoke',
  'sessionCancel',
  'materialState',
  'assignmentState',
  'certificateState',
  'certificatePublish',
  'certificateRevoke',
  'gradePublish',
  'gradeRevoke',
  'grading',
]);
const compact = new Set(['materialEdit', 'reportEdit']);
const wideFields = ['title', 'description', 'suggest', 'url', 'file'].map((name) => `[name=${name}]`).join();
const fewestControls = 4;

/** Gives longer editor forms a bar with their save button and messages that stays in view. */
export function refreshToolbars(root: HTMLElement): void {
  const header = document.querySelector('header');
  if (header) {
    const offset = Math.ceil(header.getBoundingClientRect().height + 10);
    root.style.setProperty('--ux-header-offset', `${offset}px`);
  }
  for (const form of root.querySelectorAll<HTMLFormElement>('form[data-editor]')) {
    const editor = form.dataset.editor ?? '';
    if (editor === 'materialState') form.classList.add('compact-state');
    if (!withoutToolbar.has(editor)) addToolbar(form, compact.has(editor));
  }
}

function addToolbar(form: HTMLFormElement, isCompact: boolean): void {
  const own = (selector: string) => [...form.children].find((child) => child.matches(selector));
  const controls = form.querySelectorAll('input:not([type=hidden]), select, textarea');
  const submit = own('[type=submit], button:not([type])');
  const error = own('[data-form-error]');
  const present = form.querySelector('.editor-toolbar');
  if (present || controls.length < fewestControls || !submit || !error) return;

  const toolbar = document.createElement('div');
  toolbar.className = 'editor-toolbar';
  toolbar.role = 'group';
  toolbar.ariaLabel = 'Lưu biểu mẫu và thông báo lỗi';
  // The answer to a refusal that asks stands beneath it, wherever in the form one has scrolled to.
  toolbar.append(error, ...form.querySelectorAll('.agreement'), submit);
  const heading = form.querySelector('h1, h2, h3, h4');
  if (isCompact) {
    form.classList.add('compact-editor');
    if (heading) toolbar.prepend(heading);
    for (const field of form.querySelectorAll(wideFields))
      field.closest('label')?.classList.add('editor-wide');
    for (const hint of [...form.children].filter((child) => child.matches('p.muted'))) fold(hint);
    form.prepend(toolbar);
  } else if (heading) {
    heading.after(toolbar);
  } else {
    form.prepend(toolbar);
  }
}

/** Puts a hint behind a title, beside the field that it explains. */
function fold(hint: Element): void {
  const help = document.createElement('details');
  help.className = 'editor-help';
  const title = document.createElement('summary');
  title.textContent = 'Hướng dẫn';
  const field = hint.previousElementSibling;
  hint.replaceWith(help);
  help.append(title, hint);
  if (!field?.matches('label')) return;
  const wrapper = document.createElement('div');
  wrapper.className = field.className;
  field.className = 'editor-control-label';
  field.replaceWith(wrapper);
  wrapper.append(field, help);
}
