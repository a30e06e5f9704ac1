/** The game's interface art, from the desktop page. An installation may lack it. */
export const invGameUiRoot = '../external_app/v22_parts_codes_fixed/dorv_editor/uiresources';

/** The host's page that draws a card in the game's layout. A host without schemes of its own names another. */
export function cardPageAddress(): string {
  return (window as { QELT_CARD_PAGE_URL?: string }).QELT_CARD_PAGE_URL ?? 'qelt-card://inventory/card.html';
}
