/**
 * A number typed with a comma, which is all that many phones offer for decimals, as it is read here: "0,5" is 0.5,
 * and "1,200" is 1200. Any other text stays as it is.
 */
export const withDecimalPoint = (typed: string) =>
  typed.replace(/^(-?[1-9]\d{0,2}),(\d{3})$/, '$1$2').replace(/^(-?\d*),(\d+)$/, '$1.$2');
