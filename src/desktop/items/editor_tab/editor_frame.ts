import { hasOrigin, originOf, targetOrigin } from '../../../bridges/editor_origins';
import { byId } from '../../../shared/dom/elements';

/** The editor's frame. A reload replaces the element, so it is never kept. */
export const editorFrame = () => byId<HTMLIFrameElement>('editorFrame');

/** Calls back whenever the frame has loaded a page. */
export function onEditorLoad(act: () => void): void {
  const loaded = ({ target }: Event) => target === editorFrame() && act();
  byId('tab-dorv-editor').addEventListener('load', loaded, true);
}

/** Calls back with the fields of each message that the editor posts, and of nobody else's. */
export function onEditorMessage(act: (fields: Record<string, unknown>) => void): void {
  window.addEventListener('message', ({ source, origin, data }) => {
    const { src, contentWindow } = editorFrame();
    // A link or a redirection may have put another site into the frame.
    if (src && source && source === contentWindow && hasOrigin(origin, originOf(src))) act(Object(data));
  });
}

/** Posts to the editor in a frame, and to no other site that may be there instead. */
export function postToEditor(message: object, { src, contentWindow } = editorFrame()): void {
  if (src) contentWindow?.postMessage(message, targetOrigin(originOf(src)));
}
