/** A serial, or what an item-code line begins with. `@U` also stands within serials. */
const ITEM = /\B@U\S|(,\s*\d+\s*){3}\|/;
/** Phones insert what their keyboard offers from the clipboard as text. */
const PASTED = ['insertFromPaste', 'insertText'];

/**
 * Puts items that are pasted into a field on lines of their own, below that of the caret: a click into the field leaves
 * it amid an earlier item, and both would be broken. Only lines that are selected as a whole are replaced.
 */
export function keepCodesApart(field: HTMLTextAreaElement): void {
  field.addEventListener('beforeinput', (event) => {
    const { data, inputType } = event;
    if (!data || !PASTED.includes(inputType) || !ITEM.test(data)) return;
    const { value, selectionStart, selectionEnd } = field;
    // Where the first whole line of the selection begins, and the last one ends. An empty line at the caret is one, too.
    const begin = `\n${value}`.indexOf('\n', selectionStart);
    const end = `${value}\n`.lastIndexOf('\n', selectionEnd);
    if (begin >= 0 && begin <= end) return field.setSelectionRange(begin, end);
    const lineEnd = `${value}\n`.indexOf('\n', selectionEnd);
    field.setSelectionRange(lineEnd, lineEnd);
    // Whatever else changes the text takes the browser's undo away.
    document.execCommand('insertText', false, '\n');
    // After what a keyboard inserts, browsers put the caret where it would be without the new line.
    if (inputType === 'insertText' && document.execCommand('insertText', false, data)) event.preventDefault();
  });
}
