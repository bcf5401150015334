import type { Portal, PortalState } from '../portal';

export const sharesBindings = true;

/**
 * Nobody receives the website's forms yet: no field is read or sent. While the centre has not confirmed a receiver, a
 * form shows a note in place of its button, and Enter in a field does nothing.
 */
export function bindings(page: Portal) {
  const { intakeOk, formHint, callbackLine } = page.siteInfo();
  const send = (thanks: PortalState['thanks']) => (event: Event) => {
    event.preventDefault();
    if (intakeOk) page.showPage({ page: 'thanks', thanks })();
  };
  return {
    intakeOk: intakeOk === true,
    formHint: formHint ?? 'Thông tin trên form chưa được gửi đi — chưa có nơi nhận đăng ký trên website.',
    callbackLine,
    submitLead: send('lead'),
    sendVisit: send('visit'),
    sendApply: send('apply'),
  };
}
