import { originalText, translated } from '../../i18n/page_translator';
import { all, byId } from '../../shared/dom/elements';
import { oneLine } from '../../shared/text';
import { FARMING_LAB_FEATURES } from '../live/farming/farming_features';
import { tabOf } from '../shell/tabs';
import { workspace } from '../workspace/workspace';
import type { FinderEntry } from './finder_score';

/** Further words that find a tab, a panel or a control, by its id. */
const ALIASES: Readonly<Record<string, readonly string[]>> = {
  'boost-weapon-tests': ['weapons farming controls', 'weapon cheats'],
  'combat-skill-tests': ['survival skills farming controls', 'god mode'],
  'combat-tuning': ['combat tuning', 'combat resource tuning'],
  'boost-cheats': ['combat cheats'],
  'boost-target': ['connection scope', 'player scope'],
  'boost-serial': ['serial rewards'],
  'boost-inventory': ['backpack bank size', 'inventory capacity'],
  combatReapplyBtn: ['reapply after travel'],
  combatApplyBtn: ['apply once'],
  combatResetBtn: ['reset defaults'],
  combatRepairCooldown: [
    'repair kit cooldown',
    'repairkit cooldown',
    'repkit cooldown',
    'repkiit cooldown',
    'health kit cooldown',
    'repair kit cool down',
  ],
  boosting: ['boost', 'max all', 'uvh', 'cash', 'eridium'],
  'quick-menu': ['qm', 'f7', 'quick menu editor', 'slots'],
  'move-interaction': ['instant drops', 'instant holds'],
  'boost-debug': ['camera', 'third person', 'tpc'],
  'boost-combat-xp': ['cxp', 'combat xp', 'xp multiplier'],
  'travel-xyz': ['xyz', 'location bookmark', 'coords', 'teleport save', 'farm spot'],
  'serial-bookmarks': ['serial bookmarks', 'saved serials'],
  'hoard-builder': ['hoard', 'waves', 'enemy waves', 'raid'],
  'map-travel': ['travel', 'maps', 'stations', 'fog', 'reveal'],
  'player-movement': ['movement', 'noclip', 'fly', 'dash', 'speed'],
  'item-pool': ['item pool', 'itempool', 'pools'],
  'dev-spawner': ['spawn', 'mvr', 'barrel logo', 'actors'],
  'mobile-gateway': ['phone', 'apk', 'qr pair', 'mobile'],
  'dorv-editor': ['dorv editor', 'save editor', 'edit save', 'parts', 'ryx'],
  'bl4-codes': ['codes', 'lootlemon', 'vuzed'],
  inventory: ['backpack', 'equipped', 'serials'],
  'serial-tools': ['serial tools', 'decode', 'validator'],
  updates: ['update', 'download', 'version'],
  activity: ['activity log', 'history'],
  report: ['report', 'feedback'],
  credits: ['credits', 'contributors', 'licenses', 'community', 'pellwick', 'dorvane', 'ryx'],
};

const HOME_ALIASES = ['home', 'start', 'tools'];
const ESSENTIALS_ALIASES = ['instant drops', 'instant holds', 'third person', 'tpc'];

function aliasesOf(id: string): readonly string[] {
  if (id === 'boost-essentials') return workspace.enabled ? HOME_ALIASES : ESSENTIALS_ALIASES;
  return ALIASES[id] ?? [];
}

/**
 * Everything that the finder can lead to, read from the page as it is now: controls may have been moved, renamed
 * or added, and their texts may be translations.
 */
export function collectAppFinderEntries(): FinderEntry[] {
  return [
    ...(workspace.enabled ? pages().map(asShown) : tabs()),
    ...panels().map(asShown),
    ...controls(),
    ...gameplayToggles().map(asShown),
  ];
}

/** Puts an entry that comes from a table into the user's language. Its English title still finds it. */
function asShown(entry: FinderEntry): FinderEntry {
  const title = translated(entry.title);
  const aliases = title === entry.title ? entry.aliases : [...entry.aliases, entry.title];
  return { ...entry, title, hint: translated(entry.hint), aliases };
}

function pages(): FinderEntry[] {
  const home = { name: 'Home', routes: [{ label: 'Home', tab: 'boosting', section: 'overview' }] };
  return [home, ...workspace.groups].flatMap(({ name, routes }) =>
    routes.map(({ label, tab, section = '' }) => ({
      title: label,
      hint: name,
      // A tab's words fit few of its pages. In one piece they still find them all, after what bears the word itself.
      aliases: section ? [aliasesOf(tab).join(' ')] : aliasesOf(tab),
      tab,
      section,
    })),
  );
}

function tabs(): FinderEntry[] {
  return all('.tab-bar [data-tab]').map((button) => {
    const tab = button.dataset.tab!;
    return {
      title: button.textContent!.replace(/^\s*★/, '').trim() || tab,
      hint: button.hidden ? 'Tab (hidden)' : 'Tab',
      aliases: aliasesOf(tab),
      tab,
    };
  });
}

const tabName = (tab: string) => byId(`tab-${tab}`).getAttribute('aria-label') ?? tab;

function panels(): FinderEntry[] {
  // The spawner has two layouts, and shows the panels of one.
  const offered = all('.tab-panel [data-qelt-panel]').filter((node) => !node.closest('.dev-shell.hidden'));
  return offered.map((node) => {
    const { qeltPanel: panel = '', qeltTitle } = node.dataset;
    const tab = tabOf(node);
    return {
      title: qeltTitle || panel,
      hint: tabName(tab),
      aliases: aliasesOf(panel),
      tab,
      panel,
    };
  });
}

function gameplayToggles(): FinderEntry[] {
  return Object.entries(FARMING_LAB_FEATURES).map(([id, { label, aliases }]) => {
    const node = byId(`farmingLab_${id}`);
    const { qeltPanel: panel, qeltTitle: hint = '' } =
      node.closest<HTMLElement>('[data-qelt-panel]')!.dataset;
    return {
      title: label,
      hint,
      aliases: [id.replaceAll('_', ' '), ...aliases],
      tab: tabOf(node),
      panel,
      node,
    };
  });
}

const CONTROLS = [
  ...['button', 'label', 'summary', 'h3', 'h4', '[aria-label]'],
  ...['input[placeholder]', 'textarea[placeholder]'],
]
  .map((selector) => `.tab-panel ${selector}`)
  .join();

/** Buttons that lead elsewhere. */
const PASSED_OVER = '[data-farming-feature], [data-workspace-local-section], [data-workspace-tab]';

/** Doubles that the task layout hides, its pickers, which repeat the page's own choice of players, and the classic layout's handles. */
const REPEATED =
  '.qelt-workspace .dev-layout-toggle, .qelt-workspace #devSpawnerTitle, .workspace-redundant, .workspace-inline-target, .farming-picker, button[hidden], .qelt-panel-chrome, .qelt-stack-tabs, .qelt-layout-toolbar';

/** What stands inside a control without being its name. */
const NO_NAME = 'input, select, textarea, button, output, .muted-line';

/** Names that say nothing without their surroundings. */
const VAGUE =
  /^(on|off|apply|reset|refresh|send|drop|delete|remove|copy|edit|save|cancel|close|clear|enable|disable|\+ *qm|[+−–-])$/i;

const isVague = (title: string, node: HTMLElement) =>
  VAGUE.test(node.matches('button:not([aria-label])') ? originalText(node).trim() : title);

const LONGEST_TITLE = 120;

/** What stays out of sight on the way to a control: parts that nothing has called for yet. Panels and views are opened. */
const OUT_OF_SIGHT =
  '[hidden]:not([data-qelt-panel], [data-mission-views], [data-opened-by]), .hidden:not([data-qelt-panel])';

function controls(): FinderEntry[] {
  const found = new Map<string, FinderEntry>();
  for (const node of all(CONTROLS)) {
    if (node.matches(PASSED_OVER) || node.closest(`${REPEATED}, ${OUT_OF_SIGHT}`)) continue;
    const title = titleOf(node);
    if (!title || title.length > LONGEST_TITLE || isVague(title, node)) continue;
    const tab = tabOf(node);
    const home = node.closest<HTMLElement>('[data-qelt-panel]');
    const { qeltPanel: panel, qeltTitle = '' } = home?.dataset ?? {};
    const panelTitle = translated(qeltTitle);
    // The panel is there already.
    if (title === panelTitle) continue;
    const key = `${tab}:${panel ?? ''}:${title.toLowerCase()}`;
    if (found.has(key)) continue;
    const hint = panelTitle || tabName(tab);
    found.set(key, { title, hint, aliases: aliasesOfControl(node), tab, panel, node });
  }
  return [...found.values()];
}

function titleOf(node: HTMLElement): string {
  const name = node.getAttribute('aria-label') || ownText(node) || node.getAttribute('placeholder') || '';
  return oneLine(name);
}

function ownText(node: Node): string {
  let text = '';
  for (const child of node.childNodes) {
    if (child instanceof Text) text += child.data;
    else if (child instanceof Element && !child.matches(NO_NAME)) text += ownText(child);
  }
  return text;
}

function aliasesOfControl(node: HTMLElement): readonly string[] {
  const id = (node instanceof HTMLLabelElement && node.control?.id) || node.id;
  const marked = node.dataset.searchAliases?.split('|').filter(Boolean) ?? [];
  return [...aliasesOf(id), ...marked];
}
