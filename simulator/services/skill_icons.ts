import type { Route } from '../http';

/** The sample game names a skill by the colour of its tree, its row and its column. */
const SAMPLE_ICON = /\/uiresources\/skill_icons\/passives\/(blue|green|red)_([1-4])_([1-3])\.png$/;

/** Other pictures of that folder are files, which a user may have dropped in. */
export const isSampleIcon = (path: string) => SAMPLE_ICON.test(path);

const TINTS: Readonly<Record<string, string>> = { blue: '#58b4f8', green: '#62d196', red: '#ff7b72' };

/** The icons of the sample game's skills: a star with more points in each row, and slimmer ones in each column. */
export const skillIcons: Route = ({ path }) => {
  const [, tree, row, column] = SAMPLE_ICON.exec(path) ?? [];
  if (!tree) return undefined;
  const corners = 2 * (Number(row) + 2);
  const points = Array.from({ length: corners }, (_, at) => {
    const [angle, radius] = [(2 * Math.PI * at) / corners, at % 2 ? 11 - 2.5 * Number(column) : 14];
    return `${radius * Math.sin(angle)},${-radius * Math.cos(angle)}`;
  });
  return {
    headers: { 'Content-Type': 'image/svg+xml' },
    body: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-20 -20 40 40" fill="${TINTS[tree]}"><circle r="19" opacity=".2"/><polygon points="${points.join(' ')}"/></svg>`,
  };
};
