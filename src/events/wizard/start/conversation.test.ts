/*
 * Checks the replies and caveats of a first message, sent with no template chosen and a brand that
 * sells in pounds.
 */
import { expect, it } from "vitest";
import { NO_START, sendMessage } from "./conversation";

/**
 * Gives the last part of the key followed by the values, so the price text for "40" becomes "price
 * 40" and tests need no translations.
 */
const t = (key: string, values = {}) => [key.split(".").at(-1), ...Object.values(values)].join(" ");
const context = { t, currency: { code: "GBP", symbol: "£" }, formatPrice: String, formatList: String };

it("says so when prices are written in another currency than the brand's, also in words", () => {
  const caveats = (message: string) => sendMessage({ ...NO_START, message }, context).turn?.caveats.join();
  expect(caveats("Jazz concert for 80 people, tickets 15 euros")).toContain("otherCurrency");
  expect(caveats("Jazz concert for 80 people, tickets 15 quid")).not.toContain("otherCurrency");
});

it("names no price as set that the description leaves open", () => {
  const replyTo = (message: string) => sendMessage({ ...NO_START, message }, context).turn?.reply;

  expect(replyTo("Festival, tickets £40, camping £15")).toContain("price 40");
  expect(replyTo("Festival, VIP £90, camping £15")).not.toContain("price");
});
