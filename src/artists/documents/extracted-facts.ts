/*
 * Turns facts read from documents into single lines of text, and sorts flags by severity. A fact's
 * values have no fixed shape, so small helpers turn them into text or leave them out before the
 * lines are joined. Severity is read in one place, so that label, colour and order agree on what a
 * flag says.
 */
import type { ExtractedDataPoint } from "@/workspace/field-records";

type Fact = Pick<ExtractedDataPoint, "entityType" | "entityValue">;

/** One line for a fact that Orin has read. `writeNumber` is the viewer's `format.number`. */
export function formatExtractedFact(
  { entityType, entityValue: value }: Fact,
  writeNumber: (value: number) => string,
): string {
  // A missing value, null, an object or an array becomes empty text, so "[object Object]" can't
  // appear in a line. A 0 is kept here, while part drops it.
  const main = (name: string) => (typeof value[name] === "object" ? "" : String(value[name] ?? ""));
  /** A part that is missing takes its joining text along. */
  const part = (name: string, write = (text: string) => text) => (value[name] ? write(main(name)) : "");
  // Empty parts are removed before joining, so no separator is left dangling: a venue with a name
  // and a city reads "name · city" even without an address.
  const join = (separator: string, ...parts: string[]) => parts.filter(Boolean).join(separator);
  // Only a real number goes through the viewer's format; an amount that was read as text stays as
  // written.
  const amount = typeof value.amount === "number" ? writeNumber(value.amount) : main("amount");
  switch (entityType) {
    case "amount":
      return join(" — ", join(" ", main("currency"), amount), part("context"));
    case "date":
      return join(" — ", join(" ", main("date"), part("time")), part("context"));
    case "deadline":
      return join(" — ", main("date"), part("description"));
    case "venue":
      return join(
        " · ",
        main("name"),
        part("address"),
        part("city"),
        part("capacity", (count) => `cap. ${count}`),
      );
    case "organization":
      return join(
        " ",
        main("name"),
        part("type", (type) => `(${type})`),
      );
    case "contact":
      return join(" · ", main("name"), part("role"), part("organization"), part("email"));
    case "requirement":
      return join(
        " ",
        main("description") || main("item"),
        part("category", (category) => `(${category})`),
      );
    case "contract_term":
      return join(
        " ",
        part("category", (category) => `[${category.toUpperCase()}]`),
        main("term"),
      );
    case "deliverable":
      return join(
        " · ",
        main("description"),
        part("responsible_party", (party) => `owner: ${party}`),
        part("due_date", (day) => `due ${day}`),
      );
    case "risk_flag":
      return join(
        " ",
        part("severity", (severity) => `[${severity.toUpperCase()}]`),
        main("summary"),
        part("clauseRef", (clause) => `(${clause})`),
      );
    default: {
      // For an unlisted type the first of these fields that isn't null decides. If it holds text
      // or a number, that is shown; otherwise the whole value is written as JSON, so the fact
      // isn't blank.
      const found = ["name", "label", "title", "text", "value"].map((name) => value[name]).find((each) => each != null);
      return typeof found === "string" || typeof found === "number" ? String(found) : JSON.stringify(value);
    }
  }
}

/**
 * The order is the ranking, and the names must be in lower case to match severityOf.
 */
const SEVERITIES = ["critical", "high", "medium", "low"];
export const severityOf = ({ entityValue }: Pick<Fact, "entityValue">): string =>
  typeof entityValue.severity === "string" ? entityValue.severity.toLowerCase() : "medium";

/** The gravest first; an unknown severity goes last. */
export const bySeverity = <Flag extends Pick<Fact, "entityValue">>(flags: readonly Flag[]): Flag[] => {
  // An unknown severity has index -1, which would otherwise sort first. The shift and remainder
  // send it to the end: critical gives (0 + 5) % 5 = 0, low gives 8 % 5 = 3, and unknown gives 4 %
  // 5 = 4.
  const rank = (flag: Flag) => (SEVERITIES.indexOf(severityOf(flag)) + SEVERITIES.length + 1) % (SEVERITIES.length + 1);
  // Sorts a copy, so the readonly input keeps its order; flags of equal rank stay in the order
  // they came in.
  return flags.toSorted((one, other) => rank(one) - rank(other));
};
