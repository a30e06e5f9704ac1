/*
 * Draws the walkthrough card for one step and builds the buttons of the tour chooser. Each draw
 * rewrites the same page elements from the step, its index and the role, and keeps nothing between
 * calls. A step that carries sdk also starts a query to the host, whose answer fills the note line
 * after the rest of the card is drawn.
 */
import { callHost, type HostReply } from '../../bridges/desktop_contract';
import { addressOf } from '../../shared/addresses';
import { byId, make } from '../../shared/dom/elements';
import { focusOn } from '../../shared/dom/focus';
import { setLine, setText } from '../../shared/dom/status_text';
import { hasLoader, toldOfLoader } from '../maintenance/updates/version_lines';
import { DEFAULT_SDK_REQUIRED } from '../maintenance/updates/versions_view';
import { openLink } from '../shell/links';
import { switchTab } from '../shell/tabs';
import type { WalkthroughLink } from './tables/step';
import type { Tour } from './tables/tours';

/** Where the user is: the main tour can be turned off, and one picked in its chooser leads back there. */
export type TourRole = 'main' | 'picked' | 'single';

/** Fills the card with a step of a tour. */
export function drawCard({ label, steps }: Tour, index: number, role: TourRole): void {
  // Nothing here checks the index, so the caller must keep it within steps.
  const { title, body, links = [], sdk, type } = steps[index]!;
  const chooser = type === 'choices';
  // The index counts from zero: index 0 of 12 steps reads 1 / 12.
  setText(byId('walkthroughProgress'), `${label} · ${index + 1} / ${steps.length}`);
  setText(byId('walkthroughTitle'), title);
  setText(byId('walkthroughBody'), body);
  byId('walkthroughLinks').replaceChildren(...links.map(linkButton));
  byId('walkthroughLinks').hidden = links.length === 0;
  byId('walkthroughChoices').hidden = !chooser;
  byId('walkthroughDontShowRow').hidden = role !== 'main';
  byId('walkthroughSdkNote').hidden = !sdk;
  if (sdk) void refreshWalkthroughSdkNote();

  const [next, skip] = [byId<HTMLButtonElement>('walkthroughNextBtn'), byId('walkthroughSkipBtn')];
  const onward = index === steps.length - 1 ? 'Finish' : 'Next';
  const away = role === 'picked' ? 'Back to chooser' : 'Skip';
  byId<HTMLButtonElement>('walkthroughBackBtn').disabled = index === 0;
  next.disabled = chooser;
  setText(next, chooser ? 'Pick above' : onward);
  setText(skip, chooser ? "I'm done" : away);
  // Focus comes last because a disabled button can't take it: after a step back from the chooser,
  // Next stays disabled until this draw enables it.
  focusOn(chooser ? skip : next);
}

/** Lists tours in one of the chooser's groups. */
export function fillChoices(groupId: string, tours: readonly Tour[], pick: (tour: Tour) => void): void {
  // Buttons are added to what the group already holds, so a second call with the same tours would
  // list them twice.
  for (const tour of tours) {
    const button = make('button', { type: 'button', text: tour.choice });
    button.addEventListener('click', () => pick(tour));
    byId(groupId).append(button);
  }
}

function linkButton(link: WalkthroughLink): HTMLElement {
  const button = make('button', { type: 'button', text: link.label });
  button.addEventListener('click', () =>
    'address' in link ? openLink(addressOf(link.address)) : switchTab('updates'),
  );
  return button;
}

/** Some hosts find the game's folder without looking for the mod loader. */
async function findGameTools(): Promise<HostReply<'detectSdkMods'>> {
  const found = await callHost('detectSdkMods');
  // A failed first reply is returned as it is, so that the note can tell why. The second query
  // runs only when the first succeeded without telling of the loader.
  return !found.ok || toldOfLoader(found) ? found : callHost('detectRez2', found.path ?? '');
}

async function refreshWalkthroughSdkNote(): Promise<void> {
  const reply = await findGameTools();
  const say = (text: string, kind: 'ok' | 'warning' = 'warning') =>
    setLine(byId('walkthroughSdkNote'), `Required: ${DEFAULT_SDK_REQUIRED}. ${text}`, kind);
  // Failures are sorted out first, since the fields below exist only on a good reply.
  if (!reply.ok && reply.failure === 'unanswered')
    say('Open Updates if you still need to install SDK tools.');
  else if (!reply.ok)
    say('Could not verify your SDK install yet — open Updates and install rez2-mod-manager v0.3 if needed.');
  else if (!(reply.rez2Present || hasLoader(reply)))
    say('rez2-mod-manager was not detected. Use Updates → Install SDK Manager (or open the install guide).');
  else if (!(reply.qeltInstalled || reply.hasQelt || reply.installedSdkmod?.available))
    say('QELT .sdkmod is not installed yet — use Updates → Install / Update SDK Mod.');
  else say('SDK mod detected.', 'ok');
}
