/** Where the secret backgrounds are, seen from the editor's page. */
const MEDIA = 'backgrounds/';
const DORVANE_VIDEO_COUNT = 5;

/** Somebody in the credits, and what quick clicks on their name bring out. */
export interface Person {
  /** Begins the names of their stored flag and their elements. */
  id: string;
  picture?: string;
  /** One of them is played. */
  videos?: string[];
  theme?: string;
}

const pictured = (id: string, theme?: string): Person => ({
  id,
  picture: `${MEDIA}${id}.svg`,
  ...(theme && { theme }),
});
const filmed = (id: string): Person => ({ id, videos: [`${MEDIA}${id}.webm`] });

/** Of several stored pictures, the first in this order comes back at the start. */
export const PEOPLE: readonly Person[] = [
  pictured('brindle', 'theme-brindle'),
  pictured('hemlow'),
  pictured('ombra', 'theme-ombra'),
  pictured('tarn'),
  pictured('wexa'),
  pictured('mirlo', 'theme-mirlo'),
  pictured('vossel'),
  pictured('tovik'),
  filmed('brask'),
  filmed('humbrel'),
  {
    id: 'dorvane',
    videos: Array.from({ length: DORVANE_VIDEO_COUNT }, (_, index) => `${MEDIA}dorvane-${index + 1}.webm`),
    theme: 'theme-dorvane',
  },
  { id: 'fennick', theme: 'theme-wrenchmoor' },
];
