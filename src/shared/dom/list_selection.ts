/** A collection of keys; lists may hand in numbers. */
type Keys = Iterable<string | number>;

interface Selection {
  selected: Set<string>;
  /** The entry clicked last without Shift. */
  anchor: string;
}

/** What a click on a list means. In "Select Multiple" mode a plain click is like one with Ctrl. */
export function selectionGestureFlags({
  multiSelect = false,
  ctrlKey = false,
  metaKey = false,
  shiftKey = false,
}: {
  multiSelect?: boolean;
  ctrlKey?: boolean;
  metaKey?: boolean;
  shiftKey?: boolean;
} = {}): { toggle: boolean; shift: boolean } {
  return { toggle: multiSelect || ctrlKey || metaKey, shift: shiftKey };
}

/** The selection after a click on `key`; the one passed in stays as it is. */
export function applySelectionGesture(click: {
  selected: Keys;
  /** All keys in the order shown. */
  orderedKeys: Keys;
  key: string | number;
  anchor: string | number;
  shift: boolean;
  toggle: boolean;
}): Selection {
  const { shift, toggle } = click;
  const selected = new Set([...click.selected].map(String));
  const ordered = [...click.orderedKeys].map(String);
  const [key, anchor] = [String(click.key), String(click.anchor)];
  const [to, from] = [ordered.indexOf(key), ordered.indexOf(anchor)];
  if (to < 0) return { selected, anchor };
  if (shift && from >= 0) {
    const range = ordered.slice(Math.min(from, to), Math.max(from, to) + 1);
    return { selected: new Set(toggle ? [...selected, ...range] : range), anchor };
  }
  if (!toggle) return { selected: new Set([key]), anchor: key };
  if (!selected.delete(key)) selected.add(key);
  return { selected, anchor: key };
}

/** The selection of a list after a mouse or keyboard click. */
export function listSelectionGesture(
  selected: Keys,
  orderedKeys: Keys,
  key: string | number,
  anchor: string | number,
  event?: Pick<MouseEvent, 'ctrlKey' | 'metaKey' | 'shiftKey'>,
  multiSelect = false,
): Selection {
  const { ctrlKey, metaKey, shiftKey } = event ?? {};
  const flags = selectionGestureFlags({ multiSelect, ctrlKey, metaKey, shiftKey });
  return applySelectionGesture({ selected, orderedKeys, key, anchor, ...flags });
}

/** The rules of selecting in lists, as other documents reach them. */
export const QeltListSelection = { selectionGestureFlags, applySelectionGesture };
