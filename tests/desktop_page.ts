import { assemble } from '../vite_partials';

/** Puts the markup of the desktop tools into a unit test's document. Nothing of it is bound. */
export function showDesktopPage(): void {
  document.body.innerHTML = /<body>(.*)<\/body>/s.exec(assemble('desktop/renderer.html'))![1]!;
}
