/** The field ends in an item code there, and whatever follows at once would be a part of it. */
const IN_CODE = /@U\S*$/;
/** Phones insert what their keyboard offers from the clipboard as text. */
const PASTED = ['insertFromPaste', 'insertText'];

/**
 * Has each item code that is pasted into a field begin a line of its own. Once two stand in one piece, nobody can tell
 * them apart: `@` and `U` also stand within codes.
 */
export function keepCodesApart(field: HTMLTextAreaElement): void {
  field.addEventListener('beforeinput', ({ data, inputType }) => {
    if (!data || !/^@U\S/.test(data) || !PASTED.includes(inputType)) return;
    const { value, selectionStart: start, selectionEnd: end } = field;
    const before = IN_CODE.test(value.slice(0, start)) ? '\n' : '';
    const after = /\S$/.test(data) && value.startsWith('@U', end) ? '\n' : '';
    if (!before && !after) return;
    field.setRangeText(before + after, start, end);
    field.setSelectionRange(start + before.length, start + before.length);
  });
}
