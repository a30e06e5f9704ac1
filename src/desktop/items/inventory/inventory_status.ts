import { byId } from '../../../shared/dom/elements';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { showResult } from '../../shell/activity';

/** Says what came of a press: in the tab's own line, and in the status bar, since the line scrolls away. */
export function sayInventory(text: string, kind: LineKind): void {
  setLine(byId('invStatus'), text, kind);
  showResult(text, kind);
}
