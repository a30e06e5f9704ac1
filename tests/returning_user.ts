/** What a user has stored who has put away all that floats or opens by itself. */
const STORED = {
  'qelt.mobileAnnounce.dismissed.v2': '1',
  'qelt-delivery-collapsed': 'true',
  floatingTabHandlePrefs: '{"hidden":true}',
  selectedTheme: 'theme-plain',
};

/** The storage with which a browser opens the pages at this address as such a user. */
export function returningUser(address: string) {
  const localStorage = Object.entries(STORED).map(([name, value]) => ({ name, value }));
  return { cookies: [], origins: [{ origin: new URL(address).origin, localStorage }] };
}
