import { newRequestKey } from "@/kernel/api/request-key";
import { readMajorAmount } from "@/kernel/format/typed-amount";
import { readFigure } from "@/kit/values/typed-figure";

/** One of several artists that are typed in together. */
export interface ArtistEntryDraft {
  id: string;
  name: string;
  performanceType: string;
  /** "2027-06-12", or "". */
  date: string;
  venue: string;
  capacity: string;
  performanceFeeCurrency: string;
  performanceFeeAmount: string;
  travelPartySize: string;
}

export const newDraft = (performanceFeeCurrency: string): ArtistEntryDraft => ({
  id: newRequestKey(),
  name: "",
  performanceType: "",
  date: "",
  venue: "",
  capacity: "",
  performanceFeeCurrency,
  performanceFeeAmount: "",
  travelPartySize: "",
});

/** Nothing is typed in it but the currency, which it starts with. */
export const isEmptyDraft = ({ id: _, performanceFeeCurrency: __, ...typed }: ArtistEntryDraft): boolean =>
  Object.values(typed).every((text) => !text.trim());

/** In major units, as bookings hold it; null for what is no amount of the currency. */
function feeOf(typed: string, currency: string, locale: string): number | null {
  const amount = typed.trim() ? readMajorAmount(typed, currency, locale) : "0";
  return amount === null || amount.startsWith("-") ? null : Number(amount);
}

/** The texts, in `eventManagement:artists.several.problems`, that say what is wrong with a draft, by its fields. */
export function problemsOf(draft: ArtistEntryDraft, locale: string): Partial<Record<keyof ArtistEntryDraft, string>> {
  const { name, performanceFeeCurrency: currency, performanceFeeAmount, capacity, travelPartySize } = draft;
  if (isEmptyDraft(draft)) return {};
  const isCount = (typed: string) => !typed.trim() || Number(readFigure(typed, locale)) >= 1;
  return {
    ...(!name.trim() && { name: "name" }),
    ...(!/^[A-Z]{3}$/.test(currency) && { performanceFeeCurrency: "currency" }),
    ...(feeOf(performanceFeeAmount, currency, locale) === null && { performanceFeeAmount: "amount" }),
    ...(!isCount(capacity) && { capacity: "party" }),
    ...(!isCount(travelPartySize) && { travelPartySize: "party" }),
  };
}

export const entryOf = ({ id: _, ...draft }: ArtistEntryDraft, locale: string) => ({
  ...draft,
  name: draft.name.trim(),
  performanceFeeAmount: feeOf(draft.performanceFeeAmount, draft.performanceFeeCurrency, locale) ?? 0,
  capacity: readFigure(draft.capacity, locale) ?? "",
  travelPartySize: Number(readFigure(draft.travelPartySize, locale)) || null,
});

/** The place to be selected once the row at `removed` is gone, of `count` rows before. */
export function selectedAfterRemoval(selected: number, removed: number, count: number): number {
  if (removed < selected) return selected - 1;
  return Math.max(Math.min(selected, count - 2), 0);
}
