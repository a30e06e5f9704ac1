import type { VersionInfo } from '../../bridges/desktop_contract';
import { textOf } from '../../shared/text';

/** Compares versions piece by piece: 1, -1 or 0. What follows a "-" does not count. */
export function compareSemver(a: unknown, b: unknown): 1 | -1 | 0 {
  const pieces = (version: unknown) =>
    textOf(version)
      .replace(/-.*$/s, '')
      .split('.')
      .map((piece) => Number(piece) || 0);
  const [left, right] = [pieces(a), pieces(b)];
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const difference = (left[index] ?? 0) - (right[index] ?? 0);
    if (difference) return difference > 0 ? 1 : -1;
  }
  return 0;
}

/** Whether the game's mod folder lacks the mod that belongs to this app. */
export function sdkModNeedsAttention({ installedSdkmod }: VersionInfo): boolean {
  return ['different', 'missing', 'not_detected'].includes(installedSdkmod?.status ?? '');
}
