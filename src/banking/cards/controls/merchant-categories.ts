/**
 * Groups four-digit merchant codes under named categories and translates a flat list of codes into
 * whole categories plus leftovers.
 */
export const MERCHANT_CATEGORIES = {
  restaurants: ["5811", "5812", "5813", "5814"],
  groceries: ["5411", "5422", "5451", "5462", "5499"],
  fuel: ["5541", "5542", "5552", "5983"],
  travel: ["4111", "4112", "4121", "4131", "4511", "4722", "7011"],
  parking: ["4784", "7523"],
  hardware: ["5200", "5211", "5231", "5251"],
  music: ["5733", "5735"],
  equipmentHire: ["7394", "7512", "7513"],
  printing: ["2741", "7333", "7338"],
  officeSupplies: ["5111", "5943"],
  electronics: ["5045", "5732"],
  software: ["4816", "5734", "5817", "7372"],
  advertising: ["7311"],
  shipping: ["4214", "4215", "9402"],
  phone: ["4812", "4814", "4899"],
  staffing: ["7361", "7393"],
};
export type MerchantCategory = keyof typeof MERCHANT_CATEGORIES;
export const CATEGORY_IDS = Object.keys(MERCHANT_CATEGORIES) as MerchantCategory[];

export const isCategoryCode = (code: string): boolean => /^\d{4}$/.test(code);
/**
 * Removes duplicates and sorts, so the same choice gives the same list in whatever order it was
 * made.
 */
export const normaliseCodes = (codes: readonly string[]): string[] => [...new Set(codes)].toSorted();

/** A category counts only with all of its codes. The rest are other codes, so none is ever hidden. */
export function readCodes(codes: readonly string[]) {
  // "7523" alone leaves parking unchosen and lands in `others`; together with "4784" it makes
  // parking chosen and both codes move to `named`.
  const chosen = CATEGORY_IDS.filter((id) => MERCHANT_CATEGORIES[id].every((code) => codes.includes(code)));
  const named = chosen.flatMap((id) => MERCHANT_CATEGORIES[id]);
  return { chosen, named, others: codes.filter((code) => !named.includes(code)) };
}
