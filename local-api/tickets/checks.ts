/*
 * Checks values from requests, answering false when they are fine and otherwise the message to
 * show beside the field.
 */
import type { CurrencyPrice } from "../../src/tickets/ticket-type.ts";

export const isCount = (value: unknown, least = 0): value is number =>
  typeof value === "number" && Number.isSafeInteger(value) && value >= least;

export const countProblem = (value: unknown, least = 0) =>
  !isCount(value, least) && `Must be a whole number of ${least} or more`;

export const pricesProblem = (prices: CurrencyPrice[] = []) =>
  prices.some(({ faceValue }) => !isCount(faceValue)) && "Every price must be a whole number of minor units";

/**
 * Case and outer spaces don't make a name different: " vip " is taken once there is a "VIP".
 */
export function nameProblem(name: unknown, taken: string[], takenMessage: string): string | false {
  if (typeof name !== "string" || !name.trim()) return "Required";
  if (/[<>"`]/.test(name)) return "Names can't use the symbols >, <, \" or `";
  return taken.some((other) => other.trim().toLowerCase() === name.trim().toLowerCase()) && takenMessage;
}
