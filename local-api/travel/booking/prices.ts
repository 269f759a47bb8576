import { convert, toMinor } from "../../sales/figures.ts";

/** What is written here in pounds, as the providers ask for it: a whole amount in any currency. */
export const priceIn = (currency: string, pounds: number): number =>
  Math.round(convert(toMinor(pounds, "GBP"), "GBP", currency) / toMinor(1, currency));
