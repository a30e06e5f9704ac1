import { make } from '../../shared/dom/elements';
import { type ItemCardEntry, invDisplayName, isNumber } from './card_entry';
import { cardPageAddress } from './card_settings';
import { type NativeCardModel, QELTNativeCard } from './native_card_model';

/** A card page that claims this many pixels has lost its way. */
const TOO_TALL = 20_000;

/** A sandboxed page has no origin, so card pages are known by their windows. */
const nativeCardFrames = new WeakMap<
  MessageEventSource,
  { frame: HTMLIFrameElement; model: NativeCardModel }
>();

function serve(frame: HTMLIFrameElement, model: NativeCardModel): void {
  if (!frame.contentWindow) return;
  nativeCardFrames.set(frame.contentWindow, { frame, model });
  frame.contentWindow.postMessage({ type: 'qelt-card-model', model }, '*');
}

/** A frame in which the host draws an item in the game's layout. It is marked `data-rendered` once it has. */
export function createCardFrame(entry: ItemCardEntry, loading: 'eager' | 'lazy'): HTMLIFrameElement {
  const frame = make('iframe', {
    class: 'native-game-card-frame',
    title: invDisplayName(entry),
    loading,
    tabindex: -1,
    sandbox: 'allow-scripts',
    scrolling: 'no',
    src: cardPageAddress(),
  });
  const model = QELTNativeCard.toNativeCardModel(entry);
  frame.addEventListener('load', () => serve(frame, model));
  // The frame gets its window only when the caller has put it into the page.
  queueMicrotask(() => serve(frame, model));
  return frame;
}

/** Takes what a card page tells; other senders are passed over. */
export function hearCardPage({ source, data }: MessageEvent): void {
  const known = source && nativeCardFrames.get(source);
  if (!known?.frame.isConnected) return;
  const { frame, model } = known;
  switch (data?.type) {
    case 'qelt-card-ready':
      serve(frame, model);
      break;
    case 'qelt-card-size':
      if (isNumber(data.height) && data.height > 0 && data.height < TOO_TALL)
        frame.style.height = `${Math.ceil(data.height)}px`;
      break;
    case 'qelt-card-rendered':
      frame.dataset.rendered = 'true';
      frame.dataset.renderErrors = JSON.stringify(data.errors ?? []);
      break;
    case 'qelt-card-error':
      frame.dataset.renderErrors = JSON.stringify([data.message || 'Card failed to render']);
  }
}
