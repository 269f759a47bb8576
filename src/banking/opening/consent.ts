/*
 * Fetches the agreements that a user must accept and keeps track of the acceptance as a draft. The
 * hook decides whether consent applies and reports the one query being waited for;
 * `consentDraftOf` then fits a draft to the manifest, and `isConsentComplete` judges it.
 */
import { useQuery } from "@tanstack/react-query";
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { flag, id, list, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { useLocale } from "@/kernel/format/useLocale";
import { bankingPath } from "../requests/banking-reads";
import { bankCountryCode } from "../currencies";

const ConsentManifest = record({
  manifestId: id,
  locale: text,
  agreements: list(record({ id, version: text, documentSha256: text, required: flag, title: text, url: text })),
});
type ConsentManifest = Infer<typeof ConsentManifest>;

/** As it is sent, under the name `consent`. */
export interface ConsentDraft {
  manifest_id: string;
  locale: string;
  /**
   * Version and hash are copied from the manifest, so each acceptance names the exact text it was
   * given for.
   */
  acceptances: { agreement_id: string; version: string; document_sha256: string; accepted: boolean }[];
}

export interface ConsentSubject {
  brandId: string;
  purpose: "account" | "cardholder" | "financial_profile";
  /** "" until the user has chosen one. */
  countryCode: string;
}

/**
 * The length is checked first because `every` is true for an empty list, which would make a draft
 * without acceptances complete.
 */
export const isConsentComplete = (draft: ConsentDraft | null | undefined): boolean =>
  !!draft?.acceptances.length && draft.acceptances.every(({ accepted }) => accepted);

/** The user's draft where it was made of this manifest; else a new one, in which nothing is accepted. */
export function consentDraftOf(
  { manifestId, locale, agreements }: ConsentManifest,
  held?: ConsentDraft | null,
): ConsentDraft {
  // Both must match. A change of language brings other texts, so earlier acceptances are dropped
  // and the user starts again.
  if (held?.manifest_id === manifestId && held.locale === locale) return held;
  // Optional agreements are left out. Of three agreements with two required, the draft holds two,
  // both not accepted.
  const acceptances = agreements
    .filter(({ required }) => required)
    .map((each) => ({
      agreement_id: each.id,
      version: each.version,
      document_sha256: each.documentSha256,
      accepted: false,
    }));
  return { manifest_id: manifestId, locale, acceptances };
}

const BankingConfig = record({ versionedConsentEnabled: onlyTrue });

/** The agreements to accept. The platform may have them switched off, except for a financial profile. */
export function useConsentManifest({ brandId, purpose, countryCode }: ConsentSubject) {
  const isProfile = purpose === "financial_profile";
  // A financial profile needs consent whatever the setting says, so it doesn't ask for the
  // configuration.
  const config = useQuery({ ...recordQuery({ path: "banking/config", of: BankingConfig }), enabled: !isProfile });
  // Until the configuration has arrived, consent counts as switched off.
  const isEnabled = isProfile || !!config.data?.versionedConsentEnabled;
  // Waits for a country as well, since the manifest depends on it. While the country is "", the
  // result is neither loading nor failed, and has no manifest unless one is cached.
  const manifest = useQuery({
    ...recordQuery({
      path: isProfile
        ? `brand/${brandId}/financial-profile/providers/airwallex/consent-manifest`
        : bankingPath(brandId, "consent-manifest"),
      params: { ...(!isProfile && { purpose }), country_code: bankCountryCode(countryCode), locale: useLocale() },
      of: ConsentManifest,
    }),
    enabled: isEnabled && !!countryCode,
  });
  // The configuration is the one to wait for until it says that consent is on; after that it is
  // the manifest.
  const awaited = isEnabled ? manifest : config;
  // Data that is already there outweighs a refetch or its failure, so a background refresh doesn't
  // disturb the form. During a retry the state is loading, not failed.
  return {
    isEnabled,
    manifest: isEnabled ? manifest.data : undefined,
    loading: !awaited.data && awaited.isFetching,
    failed: !awaited.data && awaited.isError && !awaited.isFetching,
    retry: () => void awaited.refetch(),
  };
}
