// What the page-start consent script and the dashboard agree on. That script is built from this too, and has to stay small.
import { readServedConfig, WEB_DOMAINS as DEFAULTS } from "../served-config";

export type Choice = "granted" | "denied";

declare global {
  interface Window {
    __KSR_PUBLIC_API_BASE__?: string;
    __ksrGoogleConsentDefaultsQueued?: boolean;
    /** True only once the platform has confirmed a consent on this page. */
    __ksrAdvertisingAllowed?: boolean;
    __ksrAdvertisingChoice?: Choice | null;
    __ksrMeasurementAllowed?: boolean;
    __ksrAcquisitionConsentPending?: boolean;
    __ksrAcquisitionConsentHandoff?: string | null;
    __ksrAcquisitionConsentReference?: string | null;
    gtag?: (...command: unknown[]) => void;
    fbq?: (...call: unknown[]) => void;
  }
}

export const CHOICE_EVENT = "ksr:advertising-choice";
export const RECORD_KEY = "ksrAcquisitionAttribution";

export const choiceOf = (event: Event): unknown => (event as CustomEvent).detail?.choice;

/** Hand-off tokens and consent references look alike. */
export const isConsentId = (value: unknown): value is string =>
  typeof value === "string" && /^[0-9a-f]{64}$/.test(value);

/** The product's main and its short web domain. */
const config = { ...DEFAULTS, ...readServedConfig<typeof DEFAULTS>() };
export const WEB_DOMAINS = [config.WEB_DOMAIN, config.SHORT_WEB_DOMAIN];

/** The cookie domain that the product's sites share; none on local hosts, partners' domains and the desktop. */
export function parentDomainOf(hostname: string): string | undefined {
  const host = `.${hostname.toLowerCase().replace(/\.$/, "")}`;
  return WEB_DOMAINS.map((domain) => `.${domain}`).find((parent) => host.endsWith(parent));
}
