import * as bulkMoveDialog from './bulk-move/dialog';
import * as bulkMove from './bulk-move/steps';
import * as news from './news';
import * as seriesDialog from './series/dialog';
import * as series from './series/steps';
import * as cancel from './session/cancel';
import * as detail from './session/detail';
import * as form from './session/form';
import * as makeup from './session/makeup';
import * as write from './session/write';
import * as sessions from './sessions';
import * as staffNames from './staff-names';
import * as filters from './week/filters';
import * as week from './week/screen';
import * as searches from './week/searches';
import * as table from './week/table';
import * as today from './week/today';

/** The timetable and its sessions. */
export const schedule = {
  'schedule/sessions': sessions,
  'schedule/staff-names': staffNames,
  'schedule/news': news,
  'schedule/week/filters': filters,
  'schedule/week/screen': week,
  'schedule/week/searches': searches,
  'schedule/week/table': table,
  'schedule/week/today': today,
  'schedule/session/write': write,
  'schedule/session/detail': detail,
  'schedule/session/form': form,
  'schedule/session/cancel': cancel,
  'schedule/session/makeup': makeup,
  'schedule/series/steps': series,
  'schedule/series/dialog': seriesDialog,
  'schedule/bulk-move/steps': bulkMove,
  'schedule/bulk-move/dialog': bulkMoveDialog,
};
