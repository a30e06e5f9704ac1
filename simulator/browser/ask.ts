/** Shows a question of the simulated PC or phone app, and answers the choice; nothing when the user closes it. */
window.askForSimulator = ({ title, choices, proposal }) =>
  new Promise((resolve) => {
    const dialog = document.createElement('dialog');
    dialog.setAttribute('aria-label', title);
    // The page's translator, and what it makes of a double click, must leave the windows of other programs alone.
    dialog.setAttribute('data-i18n-skip', '');
    dialog.setAttribute('data-repeats', '');
    dialog.style.cssText =
      'width:min(560px,90vw);padding:16px;border:1px solid #888;border-radius:8px;background:#f3f3f3;color:#111;font:14px system-ui';
    const add = <Tag extends keyof HTMLElementTagNameMap>(
      parent: Element,
      tag: Tag,
      properties: object = {},
    ) => parent.appendChild(Object.assign(document.createElement(tag), properties));
    add(dialog, 'strong', { textContent: title });
    const form = add(dialog, 'form', { method: 'dialog' });
    const list = add(form, 'div');
    list.style.cssText = 'max-height:50vh;overflow:auto;margin:12px 0;display:grid;gap:4px';
    const button = (parent: Element, text: string, value: string) => {
      const made = add(parent, 'button', { textContent: text, value });
      made.style.cssText =
        'padding:8px;text-align:left;background:#fff;color:#111;border:1px solid #bbb;border-radius:4px;overflow-wrap:anywhere';
      return made;
    };
    for (const choice of choices) button(list, choice, choice);
    if (proposal !== undefined) {
      const name = add(list, 'input', { value: proposal, ariaLabel: 'File name' });
      name.style.cssText = 'width:100%;box-sizing:border-box;padding:8px;background:#fff;color:#111';
      const save = button(form, 'OK', proposal);
      name.addEventListener('input', () => {
        save.value = name.value;
      });
    }
    button(form, 'Cancel', '');
    dialog.addEventListener('close', () => {
      dialog.remove();
      resolve(dialog.returnValue || undefined);
    });
    document.body.append(dialog);
    dialog.showModal();
  });
