interface Flash {
  readonly label: readonly Node[];
  readonly timer: number;
}

const flashes = new WeakMap<HTMLElement, Flash>();

/** Lets a button tell for a moment what came of its press. However often it is pressed, its own label comes back. */
export function flashButton(button: HTMLElement, text: string, worked: boolean, milliseconds: number): void {
  const { label = [...button.childNodes], timer } = flashes.get(button) ?? {};
  clearTimeout(timer);
  button.replaceChildren(text);
  button.dataset.flash = worked ? 'done' : 'failed';
  const end = () => {
    flashes.delete(button);
    button.replaceChildren(...label);
    delete button.dataset.flash;
  };
  flashes.set(button, { label, timer: window.setTimeout(end, milliseconds) });
}
