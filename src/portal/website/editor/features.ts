import * as dialogs from './dialogs';
import * as facts from './facts';
import * as form from './form';
import * as items from './items';
import * as picture from './picture';
import * as records from './records';
import * as screen from './screen';

/** Where administrators change what the website says. */
export const editor = {
  'website/editor/records': records,
  'website/editor/screen': screen,
  'website/editor/items': items,
  'website/editor/facts': facts,
  'website/editor/dialogs': dialogs,
  'website/editor/form': form,
  'website/editor/picture': picture,
};
