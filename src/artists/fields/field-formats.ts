/*
 * Turns loosely typed field values into display text, choosing the format by the field's type.
 * formatFieldValue is the entry for a typed field: it hands currency amounts to
 * formatCurrencyFieldValue and objects to formatExtractedValue. That one uses plainText for its
 * entries, which calls back into it for nested objects, so nesting is followed down. Separately,
 * bookingField looks up the type and section of a booking key.
 */
import { isObject, readRecord, toFiniteNumber } from "@/kernel/api/loose-values";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { getFormat, type Format } from "@/kernel/format/useFormat";
import { capitalised } from "@/kit/values/capitalised";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import type { FieldValueType } from "@/workspace/field-records";

/** "merch_split" as "Merch split". */
export const readableKey = (key: string): string => capitalised(key.replaceAll(/[_\s]+/g, " ").trim());

/** In whole units, unless the digits matter. Nothing for what is no amount of a currency. */
export function formatCurrencyFieldValue(value: unknown, { isExact = false } = {}): string {
  const { currency, ...sent } = readRecord(value);
  const amount = toFiniteNumber(sent.amount);
  // An amount without a currency gives "" here, and formatExtractedValue relies on that to fall
  // back to the bare number.
  if (amount === null || typeof currency !== "string" || !currency.trim()) return "";
  // Only a three-letter code is converted to minor units; any other currency text is put before
  // the plain number instead.
  const minor = /^[a-z]{3}$/i.test(currency) ? decimalToMinor(amount, currency) : null;
  if (minor === null) return `${currency} ${getFormat().number(amount)}`.trim();
  // Unless isExact is set the decimals are dropped, so 1250.4 is shown as a whole number.
  return getFormat("en-GB").money(minor, currency, isExact ? {} : { maximumFractionDigits: 0 });
}

/**
 * Zero and false become "0" and "false", which are not empty, so the filters in
 * formatExtractedValue keep them.
 */
const plainText = (value: unknown): string =>
  value === null || value === undefined ? "" : isObject(value) ? formatExtractedValue(value) : String(value);

/** A field's value as text; "" for none. */
export function formatFieldValue(
  value: unknown,
  type: FieldValueType,
  { format, yesNo, isExact }: { format: Format; yesNo: (value: boolean) => string; isExact?: boolean },
): string {
  // 0 and false pass this check and are shown as a number and as the word for no.
  if (value === null || value === undefined || value === "") return "";
  const text = String(value);
  switch (type) {
    case "currency":
      return formatCurrencyFieldValue(value, { isExact });
    case "duration_minutes":
      return Number.isFinite(Number(value)) ? format.number(Number(value), { style: "unit", unit: "minute" }) : text;
    case "date":
      return format.venueDay(text, { fallback: text });
    case "datetime":
      return format.venueTime(text, { fallback: text });
    case "enum":
      return readableKey(text);
    case "boolean":
      return yesNo(value === true || value === "true" || value === 1);
    case "number":
      // "12" is formatted as a number, while "12 people" is NaN and stays as it is.
      return Number.isFinite(Number(value)) ? format.number(Number(value)) : text;
    case "json":
      return isObject(value) ? formatExtractedValue(value) : text;
    default:
      return plainText(value);
  }
}

/**
 * The order decides: the first key with a non-empty string wins, so a name beats a description.
 */
const LABELS = ["name", "label", "title", "item", "term", "description", "summary", "text", "value"];

/** What a document says of something that no field is there for. */
export function formatExtractedValue(value: object): string {
  const { amount, currency, context, quantity, ...others } = readRecord(value);
  if (toFiniteNumber(amount) !== null) {
    const money =
      formatCurrencyFieldValue({ amount, currency }, { isExact: true }) || getFormat().number(toFiniteNumber(amount));
    return typeof context === "string" && context ? `${money} — ${context}` : money;
  }
  const label = LABELS.map((name) => others[name]).find((each) => typeof each === "string" && each);
  // { name: "Microphone", quantity: 2 } gives "2 × Microphone"; a quantity sent as a string is
  // left out.
  if (label) return typeof quantity === "number" ? `${quantity} × ${label}` : String(label);
  // Goes over value and not others, so a currency or quantity without a label is still listed.
  return Object.entries(value)
    .map(([key, each]) => [
      key,
      Array.isArray(each) ? each.map(plainText).filter(Boolean).join(comma()) : plainText(each),
    ])
    .flatMap(([key = "", text]) => (text ? labelled(readableKey(key), text) : []))
    .join(" · ");
}

/** The fields that every booking has, and where they are shown. */
const BOOKING_FIELDS: Partial<Record<string, [FieldValueType, section: string]>> = {
  performance_type: ["enum", "performance"],
  engagement_date_time: ["date", "performance"],
  set_time_start: ["time", "performance"],
  set_time_end: ["time", "performance"],
  set_duration_minutes: ["duration_minutes", "performance"],
  fee_amount: ["currency", "finance"],
  deposit_amount: ["currency", "finance"],
  deposit_due_date: ["date", "finance"],
  balance_amount: ["currency", "finance"],
  balance_due_date: ["date", "finance"],
  travel_party_size: ["number", "travel"],
  check_in_date: ["date", "travel"],
  check_out_date: ["date", "travel"],
  accommodation_requirements: ["textarea", "travel"],
  flight_requirements: ["textarea", "travel"],
  ground_transport: ["textarea", "travel"],
};

export const bookingField = (key: string) => {
  // A key outside the table is taken as a plain string in the section "other".
  const [type, section] = BOOKING_FIELDS[key] ?? ["string", "other"];
  return { type: type as FieldValueType, section };
};
