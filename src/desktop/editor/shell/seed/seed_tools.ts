/*
 * Lets the user pin one seed, the loot signature, and carries it into the Trueforge builders and
 * the classic form. The signature lives in storage; the floating field and the dialog field are
 * refilled from there, so both show the same value. Commits from either field and the dialog's
 * clear button meet in `applyPermanentSeedToEditors`, which stores first, then writes the seed
 * fields, then rebuilds the outputs.
 */
import { byId, fieldText } from '../../../../shared/dom/elements';
import { listen } from '../../../../shared/dom/events';
import { readField } from '../../../../shared/dom/number_fields';
import { onEnter } from '../../../../shared/dom/press';
import { type LineKind, setLine } from '../../../../shared/dom/status_text';
import { setBox } from '../../classic/form/fields';
import { generateCode } from '../../classic/form/write_line';
import { builderEl, trueforgeInstances } from '../../trueforge/instances';
import { updateFinalOutput } from '../../trueforge/output/final_output';
import { openModal, wireModal } from '../modal';
import {
  pinnedSignature,
  randomSeed,
  replacesParsedSeeds,
  setReplacesParsedSeeds,
  storeSignature,
  typedSeed,
} from './loot_signature';

const STATUS_SHOWN = 3000;

let statusTimer: ReturnType<typeof setTimeout> | undefined;

const floatingField = () => byId<HTMLInputElement>('floating-tab-loot-signature');
const dialogField = () => byId<HTMLInputElement>('permanentSeedInput');
const replaceBox = () => byId<HTMLInputElement>('replaceSeedOnLoad');

/** Puts the pinned signature into the builders, and binds its field and its dialog. */
export function wireSeedTools(): void {
  loadPermanentSeed();
  wireModal(byId('seedSelectorModal'));
  listen('click', {
    'floating-tab-signature-more': showSeedSelectorModal,
    seedSaveBtn: savePermanentSeed,
    seedClearBtn: clearPermanentSeed,
  });
  // Merely passing through the field must not change the item in the builder, so leaving it commits nothing.
  listen('change', {
    'floating-tab-loot-signature': commitFloatingField,
    replaceSeedOnLoad: () => setReplacesParsedSeeds(replaceBox().checked),
  });
  onEnter(floatingField(), commitFloatingField);
  onEnter(dialogField(), savePermanentSeed);
}

function loadPermanentSeed(): void {
  const seed = pinnedSignature();
  // Writes the cleaned value back: a stored 9000 becomes 4096, and nonsense is removed. It must
  // come before `showSignature`, which reads storage.
  storeSignature(seed);
  showSignature();
  if (seed) writeSeedFields(seed);
}

function showSignature(): void {
  for (const field of [floatingField(), dialogField()]) field.value = String(pinnedSignature() ?? '');
}

function writeSeedFields(seed: number): void {
  for (const instance of trueforgeInstances) {
    builderEl<HTMLInputElement>(instance, 'outputSeed').value = String(seed);
    instance.nextFields = { ...instance.nextFields, seed: String(seed) };
  }
  setBox('seed', seed);
}

/** Pins a seed in both builders and the classic form. With none, the pinned one is dropped for a random one. */
function applyPermanentSeedToEditors(seed?: number): void {
  storeSignature(seed);
  showSignature();
  // The random seed goes into the builders but not into storage, so the signature fields stay
  // empty.
  writeSeedFields(seed ?? randomSeed());
  for (const instance of trueforgeInstances) updateFinalOutput(instance);
  generateCode();
}

/** An emptied field drops the signature; a number that is no seed leaves it as it was. */
function commitFloatingField(): void {
  const text = readField(floatingField());
  const seed = typedSeed(text);
  // "5000" is text but no seed, so the field returns to the pinned value. An empty field goes on
  // with undefined, which drops the signature.
  if (text && !seed) showSignature();
  else applyPermanentSeedToEditors(seed);
}

function showSeedSelectorModal(): void {
  // Read anew at each opening, so a number typed earlier but not saved does not linger.
  dialogField().value = String(pinnedSignature() ?? '');
  replaceBox().checked = replacesParsedSeeds();
  openModal(byId('seedSelectorModal'), dialogField());
}

function savePermanentSeed(): void {
  const seed = typedSeed(fieldText('permanentSeedInput'));
  // A rejected number changes neither the pinned signature nor the items.
  if (seed) applyPermanentSeedToEditors(seed);
  showSeedStatusMessage(
    seed ? `Loot signature saved: ${seed}` : 'Enter a number from 1 to 4096.',
    seed ? 'ok' : 'bad',
  );
}

function clearPermanentSeed(): void {
  applyPermanentSeedToEditors();
  showSeedStatusMessage(
    'Random seed mode: a new 1–4096 seed rolls when you pick a component in Trueforge.',
    'ok',
  );
}

function showSeedStatusMessage(message: string, kind: LineKind): void {
  setLine(byId('seedStatusMessage'), message, kind);
  // Without this, the timer of an earlier message would wipe a newer one too soon.
  clearTimeout(statusTimer);
  statusTimer = setTimeout(() => setLine(byId('seedStatusMessage'), ''), STATUS_SHOWN);
}
