// Where a visitor came from, kept within what their advertising consent allows.
import { browserStorage, tabStorage as windowTabStorage } from "@/kit/browser/stored";
import { isObject } from "../api/loose-values";
import { AFFILIATE_KEY, ATTRIBUTION_KEYS, CAMPAIGN_KEYS, CLICK_KEYS, CONSENT_KEYS, PAGE_KEYS } from "./parameters";
import { isConsentId, parentDomainOf, RECORD_KEY, type Choice } from "./terms";

export type Attribution = Record<string, string>;
type AdStorageConsent = Choice | "unavailable";

export interface AttributionOptions {
  advertisingChoice?: Choice | null;
  consent?: AdStorageConsent;
  search?: string;
  hash?: string;
  /** The router's, in which the previous page may have put `signupAttribution`. */
  state?: unknown;
  tabStorage?: typeof windowTabStorage;
}

interface AcquisitionRecord {
  values: Attribution;
  madeAt: number;
}

const THIRTY_DAYS = 720 * 3_600_000;
const LONGEST_VALUE = 500;
const TAB_KEY = "ksrSignupAttribution";
/** Set once consent is refused: the history's older entries may still carry its identifiers. */
const WITHDRAWN_KEY = "ksrSignupConsentWithdrawn";

// An advert's click ids single out a person, so only the acquisition record, which a refusal empties, holds them.
const ACQUISITION_KEYS = [...CLICK_KEYS, ...CAMPAIGN_KEYS];
const SIGNUP_KEYS = [...CAMPAIGN_KEYS, ...PAGE_KEYS];
const SIGNUP_AND_CONSENT_KEYS = [...SIGNUP_KEYS, ...CONSENT_KEYS];

let record: AcquisitionRecord | undefined;
/** What was stored before the consent is confirmed on this page. */
let withheld: unknown;
let signupValues: Attribution = {};

function clean(values: unknown, keys: string[]): Attribution {
  const pairs = keys.flatMap((key) => {
    const value = isObject(values) && values[key];
    const text = typeof value === "string" && value.trim().slice(0, LONGEST_VALUE);
    return text && (!CONSENT_KEYS.includes(key) || isConsentId(text)) ? [[key, text]] : [];
  });
  return Object.fromEntries(pairs);
}

const hasValues = (values: Attribution): boolean => Object.keys(values).length > 0;
const parametersOf = (part: string) => new URLSearchParams(part.replace(/^[?#]/, ""));
const valuesOf = (part: string) => Object.fromEntries(parametersOf(part));
const handedOver = (state: unknown): unknown => isObject(state) && state.signupAttribution;

export function getAdStorageConsent(page: Window = window): AdStorageConsent {
  for (const entry of page.dataLayer?.toReversed() ?? []) {
    const [command, kind, values] = Array.from((entry ?? []) as ArrayLike<unknown>);
    if (command === "consent" && (kind === "default" || kind === "update") && isObject(values) && values.ad_storage)
      return values.ad_storage === "granted" || values.ad_storage === "denied" ? values.ad_storage : "unavailable";
  }
  return "unavailable";
}

const withDefaults = ({
  advertisingChoice = window.__ksrAdvertisingChoice ?? null,
  consent = getAdStorageConsent(),
  search = location.search,
  hash = location.hash,
  state,
  tabStorage = windowTabStorage,
}: AttributionOptions) => ({ advertisingChoice, consent, search, hash, state, tabStorage });

function prepare(values: unknown): Attribution {
  const ids = {
    advertisingConsentHandoff: window.__ksrAcquisitionConsentHandoff,
    advertisingConsentReference: window.__ksrAcquisitionConsentReference,
  };
  return { ...clean(values, ACQUISITION_KEYS), ...clean(ids, CONSENT_KEYS) };
}

const isFresh = (kept: unknown): kept is AcquisitionRecord =>
  isObject(kept) && typeof kept.madeAt === "number" && Date.now() - kept.madeAt <= THIRTY_DAYS;

/** The advert that brought the visitor. It outlives the page only with their consent, and for thirty days. */
export function getAcquisitionAttribution(options: AttributionOptions = {}): Attribution {
  const { advertisingChoice, consent, search, state } = withDefaults(options);
  const isRefused = advertisingChoice === "denied" && !window.__ksrAcquisitionConsentPending;
  withheld = browserStorage.readJson(RECORD_KEY) ?? withheld;
  if (isRefused || consent === "denied") browserStorage.remove(RECORD_KEY);
  if (isRefused) {
    record = withheld = undefined;
    return {};
  }

  const known = [record, consent === "granted" && withheld].filter(isFresh);
  const arrived = [valuesOf(search), handedOver(state)].map((each) => clean(each, ACQUISITION_KEYS)).find(hasValues);
  const isSame = ({ values }: AcquisitionRecord) =>
    JSON.stringify(prepare(values)) === JSON.stringify(prepare(arrived));
  const fromAdvert = ({ values }: AcquisitionRecord) => hasValues(clean(values, ACQUISITION_KEYS));
  const earlier = arrived ? known.find(isSame) : (known.find(fromAdvert) ?? known[0]);
  record = { values: prepare(arrived ?? earlier?.values), madeAt: earlier?.madeAt ?? Date.now() };
  if (consent === "granted" && (arrived || earlier)) browserStorage.write(RECORD_KEY, JSON.stringify(record));
  return record.values;
}

/** The campaign and the page that led to signing up, for as long as the tab lives. */
export function resolveSignupAttribution(options: AttributionOptions = {}): Attribution {
  const { advertisingChoice, consent, search, hash, state, tabStorage } = withDefaults(options);
  const isDenied = advertisingChoice === "denied";
  const isGranted = advertisingChoice === "granted" && consent === "granted";
  if (isDenied) tabStorage.remove(TAB_KEY);
  if (isDenied) tabStorage.write(WITHDRAWN_KEY, "1");

  const addressed = { ...clean(valuesOf(search), SIGNUP_KEYS), ...clean(valuesOf(hash), SIGNUP_AND_CONSENT_KEYS) };
  const earlier = hasValues(signupValues) ? signupValues : clean(tabStorage.readJson(TAB_KEY), SIGNUP_AND_CONSENT_KEYS);
  const handed = clean(handedOver(state), tabStorage.read(WITHDRAWN_KEY) ? SIGNUP_KEYS : SIGNUP_AND_CONSENT_KEYS);
  signupValues = addressed.conversionPage ? addressed : { ...earlier, ...handed, ...addressed };
  if (isDenied) signupValues = clean(signupValues, SIGNUP_KEYS);

  if (hasValues(addressed) || isDenied || (isGranted && hasValues(signupValues)))
    tabStorage.write(TAB_KEY, JSON.stringify(isGranted ? signupValues : clean(signupValues, SIGNUP_KEYS)));
  return signupValues;
}

/** What signing up and signing in report to the platform. */
export const getSignupAttribution = (options: AttributionOptions = {}): Attribution => ({
  ...getAcquisitionAttribution(options),
  ...resolveSignupAttribution(options),
});

/** A query or a fragment after a change to its parameters; its text stays as it was where nothing changes. */
function edit(mark: "?" | "#", part: string, change: (parameters: URLSearchParams) => void): string {
  const parameters = parametersOf(part);
  const before = String(parameters);
  change(parameters);
  const after = String(parameters);
  return after === before ? part : after && mark + after;
}

/** Takes the attribution out of the address, so that it is in no link that the visitor copies. */
export function captureSignupAttribution(): void {
  const { pathname, search, hash } = location;
  // Not otherwise: while a returning visitor's consent is being confirmed, asking would remove their stored record.
  if (hasValues(clean(valuesOf(search), ACQUISITION_KEYS))) getAcquisitionAttribution();
  resolveSignupAttribution();
  const scrub = (parameters: URLSearchParams) => ATTRIBUTION_KEYS.forEach((key) => parameters.delete(key));
  const rest = edit("?", search, scrub) + edit("#", hash, scrub);
  try {
    if (rest !== search + hash) history.replaceState(history.state, "", pathname + rest);
  } catch {
    // A sandboxed page keeps its address.
  }
}

/** Adds the values that an address lacks. The consent's identifiers go into the fragment, which no server is sent. */
export function appendAttributionToUrl(address: string, values: Attribution): string {
  const [, path = "", query = "", fragment = ""] = /^([^?#]*)([^#]*)(.*)$/s.exec(address) ?? [];
  const add = (keys: string[]) => (parameters: URLSearchParams) => {
    for (const [key, value] of Object.entries(clean(values, keys)))
      if (!parameters.has(key)) parameters.set(key, value);
  };
  return path + edit("?", query, add([...CLICK_KEYS, ...SIGNUP_KEYS])) + edit("#", fragment, add(CONSENT_KEYS));
}

/** Keeps an affiliate's click id in the cookie that requests forward to the platform. */
export function captureAffiliateClickId(): void {
  const id = parametersOf(location.search).get(AFFILIATE_KEY);
  if (!id) return;
  const parent = parentDomainOf(location.hostname);
  try {
    document.cookie = `irclickid=${encodeURIComponent(id)}; max-age=${THIRTY_DAYS / 1000}; path=/${parent ? `; domain=${parent}` : ""}`;
  } catch {
    // Without cookies the affiliate isn't credited.
  }
}
