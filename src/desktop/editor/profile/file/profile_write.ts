import { byId } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { downloadProfileFile } from '../../save/file/checked_write';
import { type WritingTab, wireTextExport, writeOut } from '../../save/file/write_out';
import { guardUnwrittenEdits, reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { bankInventory } from '../bank/bank_inventory';
import { onProfileChange, profileDocument } from './profile_buffer';

const tab: WritingTab = {
  document: profileDocument,
  inventory: bankInventory,
  words: { copied: '✅ YAML copied to clipboard!', notCopied: '❌ Failed to copy to clipboard.' },
  exportName: () => 'profile.yaml',
};

/** The opened file is never overwritten: the result is a download. */
const encryptProfileFile = () =>
  writeOut(tab, { status: '⏳ Encrypting profile file...', write: downloadProfileFile });

/** Binds the buttons below the text, and keeps edits from vanishing with the page. */
export function wireProfileWriting(): void {
  onPress(byId('encrypt-profile-btn'), encryptProfileFile);
  wireTextExport(tab, { copy: 'copy-profile-yaml-btn', download: 'download-profile-yaml-btn' });
  guardUnwrittenEdits(() => profileDocument.hasUnwrittenEdits());
  onProfileChange((event) => {
    byId('profile-encrypt-status').classList.add('past');
    // Comparing megabytes at every key press would slow the typing down.
    if (event === 'typed') reportUnwrittenEdits(true);
    else reportUnwrittenEdits();
  });
}
