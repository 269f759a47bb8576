/*
 * Works out whether a page may use advertising and measurement, from the choice cookies, the
 * browser's privacy signals, a hand-off token in the address and stored references that the server
 * confirms. Globals and tag defaults are set to denied first; then a refusal is carried out, or
 * the token, or else the stored references, are validated. Every result passes through settle,
 * which updates the globals and the tags together. The closures share isDenied, handoff and
 * references, and a refusal sets isDenied before anything else, so that an answer still on its way
 * can't turn advertising on.
 */
import { CAMPAIGN_KEYS, CLICK_KEYS } from "./parameters";
import { CHOICE_EVENT, choiceOf, isConsentId, parentDomainOf, RECORD_KEY, WEB_DOMAINS, type Choice } from "./terms";

const CHOICE_COOKIE = "ksr_advertising_choice";
const REFERENCES_KEY = "ksrAcquisitionAdvertisingConsent";
const HANDOFF_PARAMETER = "ksr_consent_handoff";
const UNAVAILABLE = "unavailable";

/**
 * The server's answer as it came, unchecked: the flag must be exactly true and the reference must
 * pass isConsentId before either counts.
 */
interface Validation {
  advertising_allowed?: unknown;
  consent_reference?: unknown;
  consent_status?: string;
}

/** Cookies, storage and history may all be refused by the browser. */
function attempt<Result>(work: () => Result): Result | undefined {
  // Catches only what is thrown synchronously; a promise that rejects later passes through.
  try {
    return work();
  } catch {
    return undefined;
  }
}

/** Each domain above the host may hold a copy: one refusal is enough, and one unreadable copy spoils a grant. */
function readChoice({ document }: Window, name: string): Choice | null {
  // With the copies "granted" and "%", decoding the second throws and leaves undefined in the
  // list, so the result is null. With "granted" and "denied" it is "denied", and with no copy at
  // all null.
  const copies = (attempt(() => document.cookie) ?? "")
    .split(/;\s*/)
    .filter((pair) => pair.startsWith(`${name}=`))
    .map((pair) => attempt(() => decodeURIComponent(pair.slice(name.length + 1))));
  if (copies.includes("denied")) return "denied";
  return copies.length && copies.every((copy) => copy === "granted") ? "granted" : null;
}

function writeChoice({ document, location }: Window, choice: Choice): void {
  // 7776000 seconds are 90 days.
  const cookie = `${CHOICE_COOKIE}=${choice}; Max-Age=7776000; Path=/; SameSite=Lax; Secure`;
  const parent = parentDomainOf(location.hostname);
  attempt(() => {
    document.cookie = cookie;
    // Both copies are written because readChoice weighs them all: an old "denied" left on the
    // parent domain would outvote a new grant on the host.
    if (parent) document.cookie = `${cookie}; Domain=${parent}`;
  });
}

function readReferences(page: Window): string[] {
  const stored = attempt(() => page.localStorage.getItem(REFERENCES_KEY)) ?? "";
  // Storage may hold one bare reference or a JSON list. Empty or broken text fails to parse and
  // gives an empty list.
  const list: unknown = isConsentId(stored) ? [stored] : attempt(() => JSON.parse(stored));
  return Array.isArray(list) ? [...new Set(list.filter(isConsentId))] : [];
}

/** Tokens go over HTTPS only, or to this very machine when the page came from there too. */
function publicApiBase({ __KSR_PUBLIC_API_BASE__: base = "", location }: Window): string {
  const isSafe =
    /^https:\/\/[^/?#]+[^?#]*$/.test(base) || (base === location.origin && location.hostname === "127.0.0.1");
  // The trailing slash goes because the callers' paths begin with one.
  return isSafe ? base.replace(/\/$/, "") : `https://www.${WEB_DOMAINS[0]}`;
}

const advertising = (choice: Choice) => ({ ad_storage: choice, ad_user_data: choice, ad_personalization: choice });

/** Decides whether this page may advertise and measure, and tells the rest of it through globals and events. */
export function startAcquisitionConsent(page: Window): void {
  const { location, history, navigator } = page;
  const browser = navigator as { globalPrivacyControl?: unknown; doNotTrack?: unknown; msDoNotTrack?: unknown };
  const doNotTrack = [browser.doNotTrack, browser.msDoNotTrack, (page as typeof browser).doNotTrack].includes("1");
  const choice = readChoice(page, CHOICE_COOKIE);
  const query = new URLSearchParams(location.search);
  const token = query.get(HANDOFF_PARAMETER);
  const mayMeasure = !doNotTrack && readChoice(page, "ksr_measurement_choice") === "granted";
  // A gtag that the page already has is kept. Otherwise commands wait in dataLayer, where
  // getAdStorageConsent also looks for the latest ad_storage.
  const gtag = (page.gtag ??= function () {
    // The tag manager takes only the argument object itself for a command.
    // oxlint-disable-next-line prefer-rest-params
    (page.dataLayer ??= []).push(arguments);
  });
  let isDenied = choice === "denied" || browser.globalPrivacyControl === true || doNotTrack;
  let handoff = isConsentId(token) ? token : null;
  let references = readReferences(page);

  const announce = (name: string, detail: object) => page.dispatchEvent(new CustomEvent(name, { detail }));

  // Being async turns a synchronous throw, such as from a missing AbortSignal.timeout, into a
  // rejection that the callers already handle.
  const post = async (action: string, body: object, limit: number, keepalive?: boolean) =>
    page.fetch(`${publicApiBase(page)}/api/v1/acquisition/consent-handoff/${action}`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify(body),
      credentials: "omit",
      signal: AbortSignal.timeout(limit),
      keepalive,
    });

  // An error status gives undefined, while a network failure or the time limit rejects.
  const validate = (body: object): Promise<Validation | undefined> =>
    post("validate", body, 5000).then((answer) => (answer.ok ? answer.json() : undefined));

  function keep(list: string[]): void {
    references = list;
    attempt(() =>
      list.length
        ? page.localStorage.setItem(REFERENCES_KEY, JSON.stringify(list))
        : page.localStorage.removeItem(REFERENCES_KEY),
    );
  }

  /** What couldn't be revoked stays stored, for the next try. */
  function revoke(reference: unknown): void {
    if (!isConsentId(reference)) return;
    // The list is filtered when the answer arrives, not when the request is sent, so revocations
    // that run side by side don't bring back each other's references. keepalive lets the request
    // outlast the page.
    post("revoke", { advertisingConsentReference: reference }, 3000, true).then(
      ({ ok }) => ok && keep(references.filter((each) => each !== reference)),
      () => {},
    );
  }

  /** Advertising is on with a confirmed reference, and off without. */
  function settle(reference: string | null): void {
    page.__ksrAcquisitionConsentPending = false;
    page.__ksrAdvertisingAllowed = !!reference;
    page.__ksrAcquisitionConsentReference = reference;
    gtag("consent", "update", advertising(reference ? "granted" : "denied"));
    if (!reference) attempt(() => page.fbq?.("consent", "revoke"));
  }

  const forgetHandoff = () => (page.__ksrAcquisitionConsentHandoff = handoff = null);

  function deny(): void {
    // Comes first, so that a grant arriving later ends in a revocation.
    isDenied = true;
    writeChoice(page, (page.__ksrAdvertisingChoice = "denied"));
    forgetHandoff();
    settle(null);
    attempt(() => page.localStorage.removeItem(RECORD_KEY));
    references.forEach(revoke);
  }

  function withdraw(): void {
    // deny clears the hand-off, so the token is saved here to be revoked afterwards.
    const current = handoff;
    deny();
    revoke(current);
  }

  /** No answer is no refusal: the next visit asks again. */
  function fail(status?: string): void {
    // "expired", "revoked" or "invalid" counts as a refusal and is written to the cookie. Without
    // a status, or with "unavailable", cookie and references stay as they are.
    if (status && status !== UNAVAILABLE) deny();
    else settle(null);
    announce("ksr:acquisition-consent-failed", { status: status || UNAVAILABLE });
  }

  function grant(reference: unknown, replacesOthers?: boolean): void {
    if (isDenied) return revoke(reference);
    if (!isConsentId(reference)) return fail("invalid");
    keep([...new Set([...references, reference])]);
    // Older references stay in the list until the server confirms their revocation: [FIRST]
    // becomes [FIRST, SECOND], then [SECOND].
    if (replacesOthers) references.filter((each) => each !== reference).forEach(revoke);
    writeChoice(page, (page.__ksrAdvertisingChoice = "granted"));
    settle(reference);
    // This page's own listener hears it too, but acts only on "denied".
    announce(CHOICE_EVENT, { choice: "granted" });
  }

  function validateHandoff(): void {
    // Parameters that are missing or empty become undefined, which JSON.stringify leaves out.
    const given = CLICK_KEYS.concat(CAMPAIGN_KEYS).map((key) => [key, query.get(key) || undefined]);
    validate({ advertisingConsentHandoff: handoff, ...Object.fromEntries(given) }).then(
      (answer) => {
        if (answer?.advertising_allowed === true) return grant(answer.consent_reference, true);
        // Any answer but a grant uses up the token, an error status included. If the request
        // itself fails, the token stays on the page.
        forgetHandoff();
        fail(answer?.consent_status);
      },
      () => fail(),
    );
  }

  async function validateReferences(): Promise<void> {
    // The answers are matched to references by position, so the list asked about is held apart
    // from later changes.
    const asked = references;
    const answers = await Promise.all(
      asked.map((reference) => validate({ advertisingConsentReference: reference }).catch(() => undefined)),
    );
    const having = (status: string) => asked.filter((_, at) => (answers[at]?.consent_status || UNAVAILABLE) === status);
    // The visitor may have refused during the wait; deny has then already sent the revocations.
    if (isDenied) return;
    if (having("revoked").length) return fail("revoked");
    const [allowed] = having("allowed");
    // Drops expired references and those with an unknown status, and keeps the unanswered ones for
    // another visit.
    keep([...having("allowed"), ...having(UNAVAILABLE)]);
    // With none allowed, an unanswered reference makes it an outage; if nothing is left, "expired"
    // makes it a refusal.
    if (allowed) grant(allowed);
    else fail(references.length ? UNAVAILABLE : "expired");
  }

  // A malformed token is taken out of the address too, though it is never sent.
  if (token !== null) {
    query.delete(HANDOFF_PARAMETER);
    const rest = String(query);
    attempt(() => history.replaceState(history.state, "", location.pathname + (rest && `?${rest}`) + location.hash));
  }
  // A granted cookie alone isn't enough: without a reference to confirm, advertising stays off.
  const isPending = !isDenied && (!!handoff || (choice === "granted" && references.length > 0));
  page.__ksrAcquisitionConsentHandoff = handoff;
  page.__ksrAdvertisingAllowed = false;
  page.__ksrAdvertisingChoice = null;
  page.__ksrMeasurementAllowed = mayMeasure;
  page.__ksrAcquisitionConsentPending = isPending;

  const denied = { ...advertising("denied"), analytics_storage: "denied" };
  if (!page.__ksrGoogleConsentDefaultsQueued) gtag("consent", "default", { ...denied, wait_for_update: 500 });
  page.__ksrGoogleConsentDefaultsQueued = true;
  gtag("set", "ads_data_redaction", true);
  gtag("set", "url_passthrough", false);
  gtag("consent", "update", { ...denied, ...(mayMeasure && { analytics_storage: "granted" }) });

  // Listens before any validation starts, so that a refusal made meanwhile is heard.
  page.addEventListener(CHOICE_EVENT, (event) => choiceOf(event) === "denied" && withdraw());
  // A refusal known at the start goes the same way, which also retries revocations that failed on
  // an earlier visit.
  if (isDenied) withdraw();
  else if (handoff) validateHandoff();
  else if (isPending) void validateReferences();
}
