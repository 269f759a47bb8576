/*
 * Translates between a stored brand and the flat values of the brand form, and holds the rules for
 * checking and saving them. toBrandValues fills the form, validateBrand gives messages by field,
 * and toBrandSave turns changes back into stored attributes. Before that last step, the changes
 * are joined by fields that have to go out even if untouched. Payout fields and their checks come
 * from the banking module and depend on the country, so country codes are brought to one spelling
 * on the way in.
 */
import {
  BANK_TRANSFER,
  bankFieldsByCountry,
  brandPayoutDetailsInitialValues,
  validateBrandPayoutDetails,
  withPlainNumbers,
  type PayoutChecks,
  type PayoutField,
} from "@/banking/payout-details";
import type { Brand } from "@/kernel/brands/brand";
import { TRACKING_ID_SHAPES } from "@/kernel/brands/tracking-ids";
import { isValidEmail } from "@/kit/values/email-address";
import { toSecureWebAddress } from "@/kit/values/web-address";

/**
 * Inclusive, and measured after trimming: 150 characters pass, 151 don't.
 */
const SHORT_DESCRIPTION_LIMIT = 150;

// prettier-ignore
const TEXTS = [
  "description", "shortDescription", "imageURL", "taxId", "externalSupportEmail", "internalSupportEmail",
  "googleAnalyticsKey", "googleAnalyticsMeasurementId", "googleTagManagerKey", "pagePixels", "checkoutPixels",
  "conversionPixels", "hiveBrandId", "layloWebhookUrl", "phoneFirstDefault",
] as const;

type TextName = (typeof TEXTS)[number] | PayoutField;
/**
 * Text fields may be missing, so readers need a fallback for them; the three switches must be
 * there.
 */
export type BrandValues = Partial<Record<TextName, string>> & {
  exclusive: boolean;
  seatMapEnabled: boolean;
  whatsappOtpEnabled: boolean;
};

/** Of two people's bank accounts, no third one is made. */
export const BANK_ACCOUNT: PayoutField[] = [
  "country",
  ...new Set(Object.values(bankFieldsByCountry).flatMap((fields) => fields ?? [])),
];

/** Brands know the United Kingdom as "uk". */
export const toCountryCode = (code = ""): string => code.toLowerCase().replace(/^gb$/, "uk");

/**
 * Accepts anything from a whole brand to nothing at all; a new sub-brand passes just its parent's
 * country.
 */
export function toBrandValues(brand: Partial<Brand> = {}): BrandValues {
  // Only a null or undefined imageURL falls back to the logo.
  const stored: Record<string, unknown> = { ...brand, imageURL: brand.imageURL ?? brand.logo };
  // Takes out two payout values that don't belong to the form. validateBrand supplies the payout
  // mode itself.
  const { payout_mode: _mode, xenditEmail: _email, ...payout } = brandPayoutDetailsInitialValues(brand);
  // Order matters: later entries replace earlier ones, so the normalised country wins over one
  // from the payout values. Seat maps count as on only if the provider is "seats_io" as well,
  // which is why toBrandSave sends the two together.
  return {
    ...payout,
    ...Object.fromEntries(TEXTS.map((name) => [name, typeof stored[name] === "string" ? stored[name] : ""])),
    country: toCountryCode(brand.country),
    exclusive: !!brand.exclusive,
    seatMapEnabled: stored.seatProvider === "seats_io" && !!stored.seatMapEnabled,
    whatsappOtpEnabled: !!stored.whatsappOtpEnabled,
  };
}

/**
 * Lists only the names that differ between form and store; toBrandSave sends the others as they
 * are.
 */
const STORED_AS: Record<string, string | undefined> = { brandCity: "city", brandState: "state" };

/** What a new brand can't do without, even where it stands as it was offered. */
export const neededAtFirst = ({ displayName, slug, country, accountType }: BrandValues): Partial<BrandValues> => ({
  displayName,
  slug,
  country,
  ...(country === "us" && { accountType }),
});

/** Bank details in the United States have an account type; the one that the form offers is no change of the user's. */
export const neededWithBank = (
  { country, accountType }: BrandValues,
  changes: Partial<BrandValues>,
  stored: object,
): Partial<BrandValues> =>
  country === "us" &&
  !("accountType" in stored && stored.accountType) &&
  ["country", ...bankFieldsByCountry.us!].some((name) => name in changes)
    ? { accountType }
    : {};

/** The changes alone, so that a save undoes nothing that a teammate has set. */
export function toBrandSave(changes: Partial<BrandValues>, parentId?: string, country?: string) {
  // Numbers are tidied first, while the fields still have their form names; then come renaming and
  // trimming, so brandCity " Bath " leaves as city "Bath". Turning seat maps off sends only the
  // switch and no provider. Without a parent's id, parentId is left out rather than sent as
  // undefined.
  return {
    ...Object.fromEntries(
      Object.entries(withPlainNumbers(changes, country)).map(([name, value]) => [
        STORED_AS[name] ?? name,
        typeof value === "string" ? value.trim() : value,
      ]),
    ),
    ...(changes.seatMapEnabled && { seatProvider: "seats_io" }),
    ...(parentId && { parentId }),
  };
}

/** Messages by field. The partner's domain has no support contacts. */
export function validateBrand(values: BrandValues, context: PayoutChecks) {
  // The whole context is passed on to the payout checks at the end, including the saved values
  // that BrandForm adds and this function doesn't read itself.
  const { t, isVlDomain } = context;
  const errors: Partial<Record<TextName, string>> = {};
  // Text of spaces alone counts as missing, so a slug of " " is reported as required.
  const text = (name: TextName) => values[name]?.trim() ?? "";
  // Skips a field without text, so optional fields may stay blank; required ones are dealt with
  // separately. The count goes with every message, though it is the limit of the short
  // description.
  function check(name: TextName, isGood: (text: string) => unknown, message: string) {
    if (text(name) && !isGood(text(name)))
      errors[name] = t(`brands:brandForm.${message}`, { count: SHORT_DESCRIPTION_LIMIT });
  }
  // The patterns are shared between calls, so they must not have the global flag, with which
  // `test` remembers its position from one call to the next.
  const checkId = (name: keyof typeof TRACKING_ID_SHAPES, message: string) =>
    check(name, (id) => TRACKING_ID_SHAPES[name].test(id), message);

  const contacts: TextName[] = isVlDomain ? [] : ["externalSupportEmail", "internalSupportEmail"];
  for (const name of ["displayName", "slug", ...contacts] as const)
    if (!text(name)) errors[name] = t("brands:brandForm.errorRequired");
  check("email", isValidEmail, "errorInvalid");
  checkId("googleAnalyticsKey", "errorInvalidTrackingId");
  checkId("googleAnalyticsMeasurementId", "errorInvalidMeasurementId");
  checkId("googleTagManagerKey", "errorInvalidContainerId");
  check("layloWebhookUrl", toSecureWebAddress, "errorInvalidWebhookUrl");
  check("shortDescription", ({ length }) => length <= SHORT_DESCRIPTION_LIMIT, "errorMaxCharacters");
  // Spread last, so a payout message replaces one set above for the same field. The mode is added
  // here because the form's values don't carry it.
  return { ...errors, ...validateBrandPayoutDetails({ ...values, payout_mode: BANK_TRANSFER }, context) };
}
