/*
 * Turns a sender's fees and country codes into words in the reader's language.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { SmsSender } from "./sms-sender";

export function useSenderWords({ monthlyFeeCents, perSegmentCents, currency }: SmsSender) {
  const { i18n } = useTranslation();
  const format = useFormat();
  const regions = new Intl.DisplayNames(i18n.language, { type: "region" });
  return {
    prices: { monthly: format.money(monthlyFeeCents, currency), perPart: format.money(perSegmentCents, currency) },
    // Intl.DisplayNames throws on a malformed code, so anything but two letters, such as "", comes
    // back unchanged.
    countryName: (code: string) => (/^[a-z]{2}$/i.test(code) && regions.of(code.toUpperCase())) || code,
  };
}
