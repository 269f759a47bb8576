import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";

/** "£25" and "£12.50". */
export const formatRowPrice = (amount: string | number, currency: string, format: Format): string =>
  format.money(decimalToMinor(amount, currency), currency, { trailingZeroDisplay: "stripIfInteger" });
