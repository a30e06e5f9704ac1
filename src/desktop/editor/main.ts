/*
 * Starts the desktop editor page by handing one ordered table of named steps to `runSteps`. Each
 * entry pairs a label with a function, and all but the language step pass on a feature's own
 * function unchanged, so no feature logic lives here. The shared handling of presses, focus and
 * number fields comes ahead of the editor's own features. The adapter, the language and the
 * translator close the table, behind the features' steps. Position in the table is the only
 * statement of order here, so moving an entry changes what has been started before it.
 */
import { startPageTranslator } from '../../i18n/page_translator';
import { startLanguage } from '../../i18n/runtime';
import { fillAddressLinks } from '../../shared/addresses';
import { wireFocus } from '../../shared/dom/focus';
import { wireNumberFields } from '../../shared/dom/number_fields';
import { wirePresses } from '../../shared/dom/press';
import { runSteps, type Step } from '../../shared/steps';
import { startAdapter } from './adapter/adapter';
import { adoptPhoneServices } from './adapter/rerouting';
import { wireRandomItems } from './classic/generator/start';
import { wireClassicEditor } from './classic/start';
import { wireCredits } from './credits/credits';
import { wireGameData } from './gamedata/start';
import { wireGuidelines } from './guidelines/start';
import { wireProfileEditor } from './profile/start';
import { restorePrefs } from './save/file/host_files';
import { wireSteamIdFields } from './save/file/platform_id';
import { wireYamlEditor } from './save/file/save_buffer';
import { wireSaveOpening } from './save/file/save_open';
import { wireSaveWriting } from './save/file/save_write';
import { wireSaveInventory } from './save/inventory/start';
import { wireMissionEditor } from './save/missions/editor/start';
import { wireBackpackTools } from './save/presets/mass_edit/backpack_tools';
import { renderPresets } from './save/presets/preset_panel';
import { wireEditValues } from './save/presets/values/edit_values';
import { wireSaveFollowers } from './save/save_followers';
import { wireBulkSerialTool } from './serial/bulk_tool/bulk_tool';
import { postToParent } from './shell/host_bridge';
import { wirePanels } from './shell/panels';
import { wireSeedTools } from './shell/seed/seed_tools';
import { wireSwitcher } from './shell/switcher/switcher';
import { wireTabs } from './shell/tabs';
import { installWheelGuard } from './shell/wheel_guard';
import { publishWorkspace } from './shell/workspace';
import { wireThemes } from './themes/themes';
import { wireBuilders } from './trueforge/builder/start';
import { wireHandOffToSave } from './trueforge/handoff/add_to_save';
import { wireModdedItem } from './trueforge/modded/start';
import { initUniqueQuickAccessPanels } from './trueforge/quick_access/panel';
import { wireRoots } from './trueforge/roots/start';
import { wireValidators } from './trueforge/validator/start';

/** The start of the page, in order. Each feature brings its own step. */
const STEPS: readonly Step[] = [
  ['presses', wirePresses],
  ['focus', wireFocus],
  ['number fields', wireNumberFields],
  ['phone services', adoptPhoneServices],
  ['tabs', wireTabs],
  ['links', fillAddressLinks],
  ['themes', wireThemes],
  ['credits', wireCredits],
  ['seed tools', wireSeedTools],
  ['panels', wirePanels],
  ['account id', wireSteamIdFields],
  ['save followers', wireSaveFollowers],
  ['save opening', wireSaveOpening],
  ['save writing', wireSaveWriting],
  ['edit values', wireEditValues],
  ['presets', renderPresets],
  ['mass edit', wireBackpackTools],
  ['preferences', restorePrefs],
  ['workspace', publishWorkspace],
  ['wheel guard', installWheelGuard],
  ['YAML editor', wireYamlEditor],
  ['builders', wireBuilders],
  ['items into the save', wireHandOffToSave],
  ['roots', wireRoots],
  ['modded item', wireModdedItem],
  ['quick access', initUniqueQuickAccessPanels],
  ['validators', wireValidators],
  ['bulk serial tool', wireBulkSerialTool],
  ['save inventory', wireSaveInventory],
  ['mission editor', wireMissionEditor],
  ['profile', wireProfileEditor],
  ['classic editor', wireClassicEditor],
  ['guidelines', wireGuidelines],
  ['random items', wireRandomItems],
  ['game data', wireGameData],
  ['tab switcher', wireSwitcher],
  ['adapter', startAdapter],
  ['language', () => startLanguage({ siteRoot: '../../', post: postToParent })],
  ['translator', startPageTranslator],
];

// The table holds functions, not results, so none of its steps is started by building it; this
// call sets them going. The language step is wrapped in an arrow function because it needs
// arguments: the site root, two folders up, and `postToParent` as its way to post. A bare
// `startLanguage(...)` in the table would run while the array is still being built, ahead of the
// presses step. A new feature needs its import and an entry placed after whatever it depends on.
runSteps(STEPS);
