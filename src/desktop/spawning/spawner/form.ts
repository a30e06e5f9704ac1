/*
 * Reads the spawner tab's fields into the payload that commands send, and runs the controls of the
 * barrel logo. The page itself holds the data: each payload is read anew from the fields, and the
 * logo's text is joined from the line inputs at that moment. The line buttons therefore just
 * change inputs, and the next command picks the change up.
 */
import type { Payload } from '../../../bridges/game_contract';
import { all, byId, fieldText, make } from '../../../shared/dom/elements';
import { listen } from '../../../shared/dom/events';
import { pageFields } from '../../../shared/dom/form_fields';
import { type LineKind, setLine } from '../../../shared/dom/status_text';
import { logoTextOf, spawnerPayload } from '../../../shared/game/spawner_payload';
import { wholeTextNumber } from '../../../shared/text';
import { showResult } from '../../shell/activity';
import { state } from '../../state';
import { devActorLabel } from '../actors/actor_store';

/** Says what came of a press in the tab's status line and, as that may be scrolled away, in the status bar. */
export function tell(text: string, kind: LineKind): void {
  setLine(byId('devSpawnerWarning'), text, kind);
  showResult(text, kind);
}

/** What the form says now, as every command of the spawner carries it. */
export function devSpawnerPayload(): Payload {
  // An empty field falls back to passive or local. Each value goes out under two keys, which stand
  // after the spread and so win over the same keys from spawnerPayload.
  const mode = fieldText('devAggroMode') || 'passive';
  const anchor = fieldText('devSpawnAnchor') || 'local';
  const position = optionalDevWorldXyz();
  return {
    ...spawnerPayload(pageFields, {
      actor: fieldText('devAiName'),
      logoText: normalizedDevLogoText(),
      clamped: true,
    }),
    aggro_mode: mode,
    spawn_anchor: anchor,
    mode,
    anchor,
    ...(position && { world_xyz: position, xyz: position, ...position }),
  };
}

function optionalDevWorldXyz(): { x: number; y: number; z: number } | undefined {
  const read = (axis: string) => wholeTextNumber(fieldText(`devActorWorld${axis}`), Number.NaN);
  const position = { x: read('X'), y: read('Y'), z: read('Z') };
  // All three axes or none: X 100, Y 200 and NaN for Z give undefined, and spreading that adds no
  // key to the payload. Zero is a valid coordinate.
  return Object.values(position).some(Number.isNaN) ? undefined : position;
}

const devLogoLineInputs = () => all<HTMLInputElement>('#devLogoLines input');

function normalizedDevLogoText(): string {
  const lines = devLogoLineInputs().map(({ value }) => value);
  // Runs before spawnerPayload is called, so the text area already holds the current lines then.
  // Whatever else stood in it is overwritten.
  byId<HTMLTextAreaElement>('devLogoText').value = lines.join('\n');
  return logoTextOf(lines);
}

/** Binds the lines and the actor of the barrel logo. */
export function wireBarrelLogo(): void {
  listen('click', {
    devLogoAddLineBtn: addDevLogoLine,
    devLogoRemoveLineBtn: removeDevLogoLine,
    devLogoUseSelectedBtn: useSelectedDevActorForLogo,
  });
}

function addDevLogoLine(): void {
  const input = make('input', { autocomplete: 'off' });
  const label = `Line ${devLogoLineInputs().length + 1} `;
  byId('devLogoLines').append(make('label', { class: 'field' }, label, input));
  input.focus();
}

function removeDevLogoLine(): void {
  if (devLogoLineInputs().length > 1) byId('devLogoLines').lastElementChild?.remove();
  else tell('Barrel Logo needs at least one text line.', 'warning');
}

function useSelectedDevActorForLogo(): void {
  const actor = fieldText('devAiName') || state.devSpawnerSelectedActor;
  if (actor) {
    byId<HTMLInputElement>('devLogoActor').value = actor;
    tell(`Barrel Logo actor set to ${devActorLabel(actor)}.`, 'ok');
  } else tell('Select an actor row before copying it into the Barrel Logo actor field.', 'warning');
}
