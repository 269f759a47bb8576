import type { CurrencyPrice } from "../../src/tickets/ticket-type.ts";
import { Refusal } from "../answers.ts";

export const isCount = (value: unknown, least = 0): value is number =>
  typeof value === "number" && Number.isSafeInteger(value) && value >= least;

export const countProblem = (value: unknown, least = 0) =>
  !isCount(value, least) && `Must be a whole number of ${least} or more`;

export const pricesProblem = (prices: CurrencyPrice[] = []) =>
  prices.some(({ faceValue }) => !isCount(faceValue)) && "Every price must be a whole number of minor units";

export function nameProblem(name: unknown, taken: string[], takenMessage: string): string | false {
  if (typeof name !== "string" || !name.trim()) return "Required";
  if (/[<>"`]/.test(name)) return "Names can't use the symbols >, <, \" or `";
  return taken.some((other) => other.trim().toLowerCase() === name.trim().toLowerCase()) && takenMessage;
}

/** Refuses the request when any field has a problem. */
export function refuseProblems(problems: Record<string, string | false | undefined>): void {
  const found = Object.entries(problems).filter((entry): entry is [string, string] => !!entry[1]);
  if (found.length) throw new Refusal(422, "Validation failed", { fields: Object.fromEntries(found) });
}
