/*
 * Ties one checkbox to the rarity panel in the game's menu. Whenever the held menu changes, the
 * box and its status line are redrawn from it; when the user changes the box, an edit is sent for
 * the current page and the reply shown. The held menu decides what is displayed, not the box.
 */
import { byId } from '../../shared/dom/elements';
import { guardPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import { hasRarityPanel } from '../../shared/game/quick_menu';
import { sliderEdit } from '../../shared/game/quick_menu_edits';
import { textOf } from '../../shared/text';
import { replyLine } from '../live/panel_action';
import { outcomeOf, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import { editQuickMenu, isMenuLoaded, showEditReply, whenMenuChanges } from './held_menu';

const box = () => byId<HTMLInputElement>('quickMenuRarityPanelEquip');

function syncQuickMenuModulesPanel(): void {
  const equipped = hasRarityPanel(state.quickMenuSnapshot);
  // A running edit can take over a newly read menu and so redraw this panel; while the box is busy
  // its tick stays as the user set it.
  if (!box().hasAttribute('aria-busy')) box().checked = equipped;
  const line = byId('quickMenuModulesStatus');
  if (equipped) setLine(line, 'Rarity panel: equipped on F7', 'ok');
  else setLine(line, 'Rarity panel: unequipped (hidden on F7)');
}

async function setQuickMenuRarityPanelEquipped(equipped: boolean): Promise<void> {
  if (!isMenuLoaded()) return;
  const reply = await editQuickMenu(
    sliderEdit(state.quickMenuPage, equipped),
    equipped ? 'Equipping rarity sliders on F7...' : 'Unequipping rarity sliders from F7...',
  );
  if (!reply) return;
  // A successful reply without a message of its own gets a fixed sentence instead.
  const wordless = outcomeOf(reply) === 'ok' && !textOf(unwrapActionData(reply).message);
  showEditReply(
    reply,
    wordless ? [equipped ? 'Rarity panel equipped.' : 'Rarity panel unequipped.', 'ok'] : replyLine(reply),
  );
}

/** Binds what the game's menu shows beside its slots. */
export function wireMenuModules(): void {
  whenMenuChanges(syncQuickMenuModulesPanel);
  box().addEventListener('change', async () => {
    await guardPress(box(), () => setQuickMenuRarityPanelEquipped(box().checked));
    // Puts the tick back to what the held menu says when the edit was refused, cancelled or
    // failed.
    syncQuickMenuModulesPanel();
  });
}
