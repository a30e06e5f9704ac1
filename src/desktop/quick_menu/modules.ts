import { byId } from '../../shared/dom/elements';
import { guardPress } from '../../shared/dom/press';
import { setLine } from '../../shared/dom/status_text';
import { hasRarityPanel, layoutWithRarityPanel } from '../../shared/game/quick_menu';
import { textOf } from '../../shared/text';
import { replyLine } from '../live/panel_action';
import { outcomeOf, unwrapActionData } from '../shell/replies';
import { state } from '../state';
import {
  changeQuickMenu,
  loadQuickMenuLayout,
  setQuickMenuStatus,
  showEditReply,
  tell,
  whenMenuChanges,
} from './held_menu';

const box = () => byId<HTMLInputElement>('quickMenuRarityPanelEquip');

function syncQuickMenuModulesPanel(): void {
  const equipped = hasRarityPanel(state.quickMenuSnapshot);
  if (!box().hasAttribute('aria-busy')) box().checked = equipped;
  const line = byId('quickMenuModulesStatus');
  if (equipped) setLine(line, 'Rarity panel: equipped on F7', 'ok');
  else setLine(line, 'Rarity panel: unequipped (hidden on F7)');
}

async function setQuickMenuRarityPanelEquipped(equipped: boolean): Promise<void> {
  setQuickMenuStatus(
    equipped ? 'Equipping rarity sliders on F7...' : 'Unequipping rarity sliders from F7...',
  );
  const layout = (await loadQuickMenuLayout({ quiet: true }))?.layout;
  if (!layout) return tell('Connect to the game and load the Quick Menu first.', 'warning');
  const reply = await changeQuickMenu(
    'quick_menu_set_layout',
    layoutWithRarityPanel(layout, state.quickMenuPage, equipped),
  );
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
    syncQuickMenuModulesPanel();
  });
}
