/*
 * Keeps the table of main tabs and answers from it which tab is shown, which opens first, and how
 * each is emptied. Clearing asks the tab for unwritten edits, puts a warning above the question if
 * there are some, and runs the tab's own `clear` once the user agrees.
 */
import { confirmAction } from '../../../../shared/dom/dialogs';
import { readStoredText, writeStoredText } from '../../../../shared/platform/storage';
import { clearItemEditor } from '../../classic/form/clear_form';
import { profileDocument } from '../../profile/file/profile_buffer';
import { clearProfileEditorWorkspace } from '../../profile/file/profile_open';
import { completePendingWrites, saveDocument } from '../../save/file/save_buffer';
import { clearBuilderTab } from '../../trueforge/builder/clearing';
import { moddedBuilder, strictBuilder } from '../../trueforge/instances';
import { clearSaveEditorWorkspace } from '../workspace';

const STARTUP_KEY = 'defaultStartupTab';

interface MainTab {
  id: string;
  label: string;
  short: string;
  /**
   * The result may be a promise or nothing; the caller awaits it either way.
   */
  clear(): unknown;
  /** Whether clearing would lose edits that no file has yet. */
  unwritten?(): boolean;
}

const SAVE_TAB: MainTab = {
  id: 'save-editor-tab',
  label: 'Save Editor',
  short: 'Save',
  clear: clearSaveEditorWorkspace,
  unwritten() {
    // Pending writes must reach the document first, or the newest edits would be missing from the
    // answer.
    completePendingWrites();
    return saveDocument.hasUnwrittenEdits();
  },
};

const MAIN_TABS: readonly MainTab[] = [
  SAVE_TAB,
  {
    id: 'profile-editor-tab',
    label: 'Profile Editor',
    short: 'Profile',
    clear: clearProfileEditorWorkspace,
    unwritten: () => profileDocument.hasUnwrittenEdits(),
  },
  { id: 'trueforge-tab', label: 'Trueforge', short: 'Vuzed', clear: () => clearBuilderTab(strictBuilder) },
  {
    id: 'item-editor-tab',
    label: 'Item Editor',
    short: 'Items',
    clear() {
      clearItemEditor();
      return clearBuilderTab(moddedBuilder);
    },
  },
];

/**
 * An unknown or missing id, as on a first start with nothing stored, leads to the save tab.
 */
const tabOf = (id: unknown) => MAIN_TABS.find((tab) => tab.id === id) ?? SAVE_TAB;
const shownTab = () => tabOf(document.querySelector('.tab-content.active')?.id);

/** The tab that opens first. */
export const startupTab = () => tabOf(readStoredText(STARTUP_KEY));

/** Has the shown tab open first from now on. */
export function startWithShownTab(): void {
  writeStoredText(STARTUP_KEY, shownTab().id);
}

/** Empties the shown tab after a question, which tells of unwritten edits. */
export async function promptClearCurrentTab(): Promise<void> {
  // Fixed before the question, so the tab that was asked about is the one that gets cleared.
  const tab = shownTab();
  const question = 'Clear all content for the current tab? This cannot be undone.';
  const confirmed = await confirmAction({
    ...(tab.unwritten?.() && { title: '⚠ Your changes to the open file are not written yet.' }),
    message: question,
    action: 'Clear current tab',
    danger: true,
    careful: true,
  });
  if (confirmed) await tab.clear();
}
