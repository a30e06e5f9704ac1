/** A serial, or what an item-code line begins with. `@U` also stands within serials. */
const ITEM = /\B@U\S|(,\s*\d+\s*){3}\|/;

/**
 * Puts items that are pasted into a field on lines of their own, below that of the caret: a click into the field leaves
 * it amid an earlier item, and both would be broken. Only lines that are selected as a whole are replaced.
 */
export function keepCodesApart(field: HTMLTextAreaElement): void {
  /** Selects the place for a text, and answers whether it is another one than before. */
  function makeRoom(text = ''): boolean {
    if (!ITEM.test(text)) return false;
    const { value, selectionStart, selectionEnd } = field;
    // Where the first whole line of the selection begins, and the last one ends. An empty line at the caret is one, too.
    const begin = `\n${value}`.indexOf('\n', selectionStart);
    const end = `${value}\n`.lastIndexOf('\n', selectionEnd);
    if (begin >= 0 && begin <= end) {
      field.setSelectionRange(begin, end);
      return begin !== selectionStart || end !== selectionEnd;
    }
    const lineEnd = `${value}\n`.indexOf('\n', selectionEnd);
    field.setSelectionRange(lineEnd, lineEnd);
    // Whatever else changes the text takes the browser's undo away.
    return document.execCommand('insertText', false, '\n');
  }
  // At `beforeinput`, Safari has settled the place already.
  field.addEventListener('paste', ({ clipboardData }) => makeRoom(clipboardData?.getData('text')));
  // Phones insert what their keyboard offers from the clipboard as text.
  field.addEventListener('beforeinput', (event) => {
    const { data, inputType } = event;
    if (inputType !== 'insertText' || !data || !makeRoom(data)) return;
    if (document.execCommand('insertText', false, data)) event.preventDefault();
  });
}
