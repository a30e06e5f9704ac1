import { wireInnerTabs } from './inner_tabs';

/** Binds what both builders have in common. */
export function wireBuilders(): void {
  wireInnerTabs();
}
