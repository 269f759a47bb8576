/** An amount in minor units as money text; "—" when there is none. An unusable code shows the plain amount. */
export function formatMoney(
  amount: number | null | undefined,
  currency: string | null | undefined,
  locale: string,
): string {
  if (amount == null) return "—";
  const code = (currency ?? "").toUpperCase();
  const isCode = /^[A-Z]{3}$/.test(code);
  const digits = isCode ? fractionDigits(code) : 2;
  const major = amount / 10 ** digits;
  const style: Intl.NumberFormatOptions = isCode
    ? { style: "currency", currency: code }
    : { minimumFractionDigits: digits, maximumFractionDigits: digits };
  try {
    return major.toLocaleString(locale, style);
  } catch {
    return `${major.toFixed(digits)} ${isCode ? code : ""}`.trim();
  }
}

function fractionDigits(code: string): number {
  try {
    const format = new Intl.NumberFormat("en", { style: "currency", currency: code });
    return format.resolvedOptions().maximumFractionDigits ?? 2;
  } catch {
    return 2;
  }
}
