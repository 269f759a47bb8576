/*
 * Pins down how sums are read out of free text: sumIn gives a number, onlyFigureIn the figure as
 * written, and both give undefined for several candidates; sumIn also does for another currency.
 */
import { expect, it } from "vitest";
import { onlyFigureIn, sumIn } from "./written-amounts.ts";

it.each([
  ["pay £300 for 2 speakers", 300],
  ["pay for 2 speakers and the show on 5 May 1.250,50 €", undefined],
  ["pay for the show on 5 May 1,250.50 GBP", 1250.5],
  ["1 250,50", 1250.5],
  ["pay 2 speakers on 5 May", undefined],
])("%s", (message, sum) => {
  expect(sumIn(message, "GBP")).toBe(sum);
});

it.each([
  ["Le cachet est de 1 500,00 €.", "1 500,00"],
  ["Die Gage beträgt 1.500,- €.", "1.500"],
  ["Bis 4. Januar 2027 700 €.", "700"],
  ["1.500 € und 300 € für die Reise", undefined],
])("%s", (text, figure) => {
  expect(onlyFigureIn(text, "EUR")).toBe(figure);
});
