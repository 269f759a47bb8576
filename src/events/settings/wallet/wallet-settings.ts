/*
 * Fills in, tidies and checks an event's wallet pass settings. The baseline turns a partial event
 * into a complete set of values, and its return type is the shape the other two functions accept.
 * Normalizing runs values through that same baseline again and then trims the link, while
 * validation only reports codes and changes nothing.
 */
import type { Event } from "@/kernel/events/event";
import { toWebAddress } from "@/kit/values/web-address";

const WALLET_LINK_LIMIT = 500;

export const walletPassSettingsBaseline = (event: Partial<Event>) => ({
  walletPassesEnabled: event.walletPassesEnabled !== false,
  walletAppleEnabled: event.walletAppleEnabled !== false,
  walletGoogleEnabled: event.walletGoogleEnabled !== false,
  walletPassAutoUpdate: event.walletPassAutoUpdate !== false,
  walletBarcodeReleaseHours: Math.max(0, event.walletBarcodeReleaseHours ?? 0) as number | null,
  walletRotatingBarcode: event.walletRotatingBarcode === true,
  walletPassLinkLabel: event.walletPassLinkLabel ?? "",
  walletPassLinkUrl: event.walletPassLinkUrl ?? "",
});
type WalletPassSettings = ReturnType<typeof walletPassSettingsBaseline>;

/**
 * A link without a label is dropped: a label of "  " trims to "", and the && then makes the URL ""
 * as well. Null release hours become 0.
 */
export function normalizeWalletPassSettings(values: WalletPassSettings): WalletPassSettings {
  const label = values.walletPassLinkLabel.trim();
  return {
    ...walletPassSettingsBaseline({ ...values, walletBarcodeReleaseHours: values.walletBarcodeReleaseHours ?? 0 }),
    walletPassLinkLabel: label,
    walletPassLinkUrl: label && values.walletPassLinkUrl.trim(),
  };
}

/** The problems of the pass's link, as codes by field. */
export function validateWalletPassLink(values: WalletPassSettings): Record<string, string> {
  if (!values.walletPassesEnabled) return {};
  const [label, url] = [values.walletPassLinkLabel.trim(), values.walletPassLinkUrl.trim()];
  if (!url) return label ? { walletPassLinkUrl: "linkUrlRequired" } : {};
  // Length is checked only once the address can be read, and on the trimmed text: 500 characters
  // pass, 501 give "linkUrlTooLong".
  const problem = toWebAddress(url) ? url.length > WALLET_LINK_LIMIT && "linkUrlTooLong" : "linkUrlInvalid";
  return {
    ...(!label && { walletPassLinkLabel: "linkLabelRequired" }),
    ...(problem && { walletPassLinkUrl: problem }),
  };
}
