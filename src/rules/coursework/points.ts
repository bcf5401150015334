import { numeric } from '../../common/number';

/** Rounded to hundredths, halves up. */
export function hundredths(value: number): number {
  return Math.round(value * 100) / 100;
}

/** The scale of an assignment: 1 to 100 points. */
export function parseMaxScore(raw: unknown): number | null {
  const points = numeric(raw);
  return points >= 1 && points <= 100 ? hundredths(points) : null;
}
