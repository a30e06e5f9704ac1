import { copyToClipboard } from '../../../../shared/dom/clipboard';
import { showMessage } from '../../../../shared/dom/dialogs';
import { byId, fieldText } from '../../../../shared/dom/elements';
import { onPress } from '../../../../shared/dom/press';
import { errorText } from '../../../../shared/text';
import { downloadProfileFile, downloadText } from '../../save/file/checked_write';
import { doubtsOfTab } from '../../save/file/doubts_of_tab';
import { showWriteStatus } from '../../shell/status_line';
import { guardUnwrittenEdits, reportUnwrittenEdits } from '../../shell/unwritten_edits';
import { bankInventory } from '../bank/bank_inventory';
import {
  getProfileYamlEditorValue,
  hasUnwrittenProfileEdits,
  onProfileChange,
  profileChanges,
  profileState,
} from './profile_buffer';

const YAML_NAME = 'profile.yaml';

const tell = (message: string, success: boolean, hint?: string) =>
  showWriteStatus('profile-encrypt-status', message, success, hint);

/** The opened file is never overwritten: the result is a download. */
async function encryptProfileFile(): Promise<void> {
  const typedId = fieldText('profile-steamid');
  if (!typedId) return tell('❌ Please enter your Steam ID or Epic ID first.', false);
  const save = profileState.opened;
  tell('⏳ Encrypting profile file...', true);
  await profileChanges.landed();
  if (profileState.opened !== save) return;
  const text = getProfileYamlEditorValue().trim();
  if (!text || !save) return tell('❌ No YAML content to encrypt.', false);
  try {
    const doubts = doubtsOfTab('profile-editor-tab', bankInventory);
    const written = bankInventory.beginWriting();
    const { message, ok, hint } = await downloadProfileFile({ text, typedId, save, doubts });
    if (ok && profileState.opened === save) written();
    tell(message, ok, hint);
  } catch (error) {
    console.warn('[QELT] profile not encrypted:', error);
    tell(`❌ Error: ${errorText(error)}`, false);
  }
}

async function copyProfileYamlToClipboard(): Promise<void> {
  await profileChanges.landed();
  const text = getProfileYamlEditorValue();
  if (!text) return showMessage('No YAML content to copy.');
  const isCopied = await copyToClipboard(text);
  tell(isCopied ? '✅ YAML copied to clipboard!' : '❌ Failed to copy to clipboard.', isCopied);
}

async function downloadProfileYamlFile(): Promise<void> {
  await profileChanges.landed();
  const text = getProfileYamlEditorValue();
  const { opened } = profileState;
  if (!text || !opened) return showMessage('No YAML content to download.');
  const { message, ok, hint } = downloadText({
    name: YAML_NAME,
    text,
    save: opened,
    doubts: doubtsOfTab('profile-editor-tab', bankInventory),
  });
  tell(message, ok, hint);
}

/** Binds the buttons below the text, and keeps edits from vanishing with the page. */
export function wireProfileWriting(): void {
  onPress(byId('encrypt-profile-btn'), encryptProfileFile);
  onPress(byId('copy-profile-yaml-btn'), copyProfileYamlToClipboard);
  onPress(byId('download-profile-yaml-btn'), downloadProfileYamlFile);
  guardUnwrittenEdits(hasUnwrittenProfileEdits);
  onProfileChange((event) => {
    if (event === 'replaced') tell('', true);
    // Comparing megabytes at every key press would slow the typing down.
    if (event === 'typed') reportUnwrittenEdits(true);
    else reportUnwrittenEdits();
  });
}
