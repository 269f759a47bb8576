import { expect, it } from "vitest";
import { NO_START, sendMessage } from "./conversation";

it("names no price as set that the description leaves open", () => {
  const t = (key: string, values = {}) => [key.split(".").at(-1), ...Object.values(values)].join(" ");
  const context = { t, currency: { code: "GBP", symbol: "£" }, formatPrice: String, formatList: String };
  const replyTo = (message: string) => sendMessage({ ...NO_START, message }, context).turn?.reply;

  expect(replyTo("Festival, tickets £40, camping £15")).toContain("price 40");
  expect(replyTo("Festival, VIP £90, camping £15")).not.toContain("price");
});
