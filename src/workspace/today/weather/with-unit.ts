import type { Format } from "@/kernel/format/useFormat";

/** The server's units that every language writes in its own way. */
const KNOWN_UNITS: Record<string, string | undefined> = {
  "km/h": "kilometer-per-hour",
  mph: "mile-per-hour",
  mm: "millimeter",
};

/** "18 km/h"; any other unit stays as the server sent it. */
export function withUnit(value: number | null, unit: string | null, format: Format): string | undefined {
  if (value === null) return undefined;
  const known = KNOWN_UNITS[unit ?? ""];
  return known ? format.number(value, { style: "unit", unit: known }) : `${format.number(value)} ${unit ?? ""}`.trim();
}
