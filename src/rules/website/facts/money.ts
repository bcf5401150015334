import { finite } from '../../../common/number';

/** 6900000 is "6.900.000₫"; what is no number is empty. */
export function fmtVnd(amount: unknown): string {
  const number = finite(amount);
  if (number === null) return '';
  return `${String(Math.round(number)).replace(/\B(?=(\d{3})+$)/g, '.')}₫`;
}
