import { byId, make } from '../../../shared/dom/elements';
import { readStoredText, writeStoredText } from '../../../shared/platform/storage';
import { PEOPLE, type Person } from './people';

/** At most one background is shown, with the elements that belong to it. */
let shown: { person: Person; elements: HTMLElement[] } | undefined;

const flagOf = ({ id }: Person) => `${id}-background-active`;

/** Whether this person's background is the one on the page. */
export const isBackgroundShown = (person: Person) => shown?.person === person;

/** Puts a person's picture or video behind the page, until it is closed. */
export function enableBackground(person: Person): void {
  disableBackground();
  const tip = 'Click to disable secret background';
  const close = make('button', {
    id: `${person.id}-close-btn`,
    class: 'secret-background-close',
    type: 'button',
    title: tip,
    'aria-label': tip,
    text: '✕',
  });
  close.addEventListener('click', disableBackground);
  const video = person.videos && playVideo(person.id, person.videos);
  shown = { person, elements: video ? [video, close] : [close] };
  document.body.prepend(...shown.elements);
  if (person.picture)
    document.body.style.background = `var(--ground) url("${person.picture}") center / cover no-repeat fixed`;
  byId('backdropEffect').hidden = true;
  writeStoredText(flagOf(person), 'true');
}

function playVideo(id: string, videos: readonly string[]): HTMLVideoElement {
  const src = videos[Math.floor(Math.random() * videos.length)];
  const video = make('video', {
    id: `${id}-video-bg`,
    class: 'secret-video',
    src,
    loop: true,
    playsinline: true,
    'aria-hidden': 'true',
  });
  video.play().catch((error) => console.warn('[QELT] easter egg video playback was blocked:', error));
  return video;
}

/** Brings the theme's own background back. */
export function disableBackground(): void {
  if (!shown) return;
  writeStoredText(flagOf(shown.person), null);
  for (const element of shown.elements) element.remove();
  document.body.style.background = '';
  byId('backdropEffect').hidden = false;
  shown = undefined;
}

/** Shows the picture of the last visit. A video never comes back: with sound it may not start by itself. */
export function restoreActiveBackground(): void {
  for (const person of PEOPLE) if (person.videos) writeStoredText(flagOf(person), null);
  const kept = PEOPLE.find((person) => person.picture && readStoredText(flagOf(person)) === 'true');
  if (kept) enableBackground(kept);
}
