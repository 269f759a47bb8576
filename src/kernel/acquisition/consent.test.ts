/*
 * Runs startAcquisitionConsent against a hand-made window and checks what it decides, stores,
 * sends and revokes. A visit describes the address, cookies, storage and server answers; visit
 * builds the page from it and starts the consent code at once. The fake page writes what happens
 * to it into one object, which outcome returns together with the page's globals once the pending
 * promises have run. The table covers visits that need no action after the start, and the two
 * tests below it step in while a validation is still open.
 */
import { afterEach, expect, test, vi } from "vitest";
import { startAcquisitionConsent } from "./consent";

afterEach(() => void vi.restoreAllMocks());

const [TOKEN, FIRST, SECOND] = ["a", "b", "c"].map((digit) => digit.repeat(64)) as [string, string, string];
const GRANTED = "ksr_advertising_choice=granted";
const HANDOFF = `?ksr_consent_handoff=${TOKEN}`;
const allowed = (reference: string) => ({ advertising_allowed: true, consent_reference: reference });
const status = (consent_status: string) => ({ consent_status });

interface Visit {
  address?: string;
  cookie?: string;
  stored?: string;
  navigator?: object;
  base?: string;
  /** By token or reference; one that isn't named gets a 503, and null no answer at all. */
  answers?: Record<string, object | null>;
}

function visit({ address = "", cookie = "", stored, navigator = {}, base, answers = {} }: Visit) {
  // The page's fakes and the failure listener all write into this object, so it must be read
  // through outcome, after the work is done.
  const seen = { address, stored, cookies: [] as string[], revoked: [] as string[], sent: [] as object[], failed: "" };
  const page = Object.assign(new EventTarget(), {
    navigator,
    __KSR_PUBLIC_API_BASE__: base,
    location: new URL(`https://dashboard.kestrune.example/${address}`),
    history: { replaceState: (_: unknown, __: string, to: string) => (seen.address = to) },
    document: Object.defineProperty({}, "cookie", {
      get: () => cookie,
      // Written cookies are only recorded: the getter goes on returning the cookie that the visit
      // began with.
      set(text) {
        seen.cookies.push(text);
      },
    }),
    localStorage: {
      getItem: () => seen.stored,
      setItem: (_: string, text: string) => (seen.stored = text),
      // A refusal removes the acquisition record as well, so the key is checked to let only the
      // consent references' removal clear the stored text.
      removeItem: (key: string) => key.endsWith("Consent") && (seen.stored = undefined),
    },
    async fetch(url: string, { body, signal }: { body: string; signal: AbortSignal }) {
      const sent = JSON.parse(body);
      const id = sent.advertisingConsentHandoff ?? sent.advertisingConsentReference;
      // push returns the new length, which is at least 1, so a revocation here succeeds and the
      // code then drops that reference from storage.
      if (url.endsWith("/revoke")) return { ok: !!seen.revoked.push(id) };
      seen.sent.push({ url, ...sent });
      // A null answer hangs until the signal aborts, and then rejects as a real fetch would.
      if (answers[id] === null) await new Promise((_, reject) => signal.addEventListener("abort", reject));
      return { ok: id in answers, json: async () => answers[id] };
    },
  }) as unknown as Window;
  // Added before the start, so that no failure can be announced unheard.
  page.addEventListener(
    "ksr:acquisition-consent-failed",
    (event) => (seen.failed = (event as CustomEvent).detail.status),
  );
  startAcquisitionConsent(page);
  const outcome = async () => {
    // setImmediate fires after the queued promise callbacks, by when the validations and
    // revocations have been answered.
    await new Promise(setImmediate);
    const {
      __ksrAdvertisingChoice: choice,
      __ksrAdvertisingAllowed: isAllowed,
      __ksrMeasurementAllowed: measures,
    } = page;
    // Holds for every visit that is checked: nothing is left pending, and advertising is allowed
    // exactly when the choice ended as granted.
    expect([page.__ksrAcquisitionConsentPending, isAllowed]).toEqual([false, choice === "granted"]);
    return { ...seen, choice, measures, kept: JSON.parse(seen.stored ?? "[]") };
  };
  return { page, outcome };
}

const BOTH = { cookie: GRANTED, stored: JSON.stringify([FIRST, SECOND]) };
const MEASURED = "ksr_measurement_choice=granted";

// Each row gives a name, a visit and the part of the outcome that matters. In the first, the plain
// HTTP base is passed over for the default host, and FIRST is revoked once SECOND has taken its
// place.
test.each<[string, Visit, object]>([
  [
    "a confirmed hand-off replaces older references",
    {
      address: `${HANDOFF}&gclid=7#top`,
      stored: FIRST,
      base: "http://evil.example",
      answers: { [TOKEN]: allowed(SECOND) },
    },
    {
      choice: "granted",
      address: "/?gclid=7#top",
      sent: [{ url: "https://www.kestrune.example/api/v1/acquisition/consent-handoff/validate", gclid: "7" }],
      kept: [SECOND],
      revoked: [FIRST],
      cookies: [expect.stringMatching(/=granted; .*Secure$/), expect.stringMatching(/Domain=\.kestrune\.example$/)],
    },
  ],
  [
    "Do Not Track revokes everything",
    { address: HANDOFF, cookie: MEASURED, stored: FIRST, navigator: { doNotTrack: "1" } },
    { choice: "denied", measures: false, sent: [], revoked: [FIRST, TOKEN], kept: [] },
  ],
  [
    "Global Privacy Control leaves measuring alone",
    { cookie: MEASURED, navigator: { globalPrivacyControl: true } },
    { choice: "denied", measures: true },
  ],
  [
    "one refusing cookie is enough",
    { ...BOTH, cookie: `${GRANTED}; ksr_advertising_choice=denied` },
    { choice: "denied" },
  ],
  [
    "an unreadable cookie spoils a grant",
    { ...BOTH, cookie: `${GRANTED}; ksr_advertising_choice=%` },
    { choice: null, sent: [] },
  ],
  ["a short token is only removed", { address: HANDOFF.slice(0, -1) }, { choice: null, address: "/", sent: [] }],
  [
    "a malformed reference is a refusal",
    { address: HANDOFF, answers: { [TOKEN]: allowed("7") } },
    { choice: "denied", failed: "invalid" },
  ],
  [
    "an expired reference is dropped quietly",
    { ...BOTH, answers: { [FIRST]: status("expired"), [SECOND]: status("allowed") } },
    { choice: "granted", kept: [SECOND], revoked: [] },
  ],
  [
    "one revoked reference ends them all",
    { ...BOTH, answers: { [FIRST]: status("allowed"), [SECOND]: status("revoked") } },
    { choice: "denied", failed: "revoked", kept: [] },
  ],
  ["an outage decides nothing", BOTH, { choice: null, failed: "unavailable", kept: [FIRST, SECOND], cookies: [] }],
])("%s", async (_, how, expected) => {
  // Fields that a row leaves out aren't compared, but a listed array must match in full, so an
  // empty sent or revoked proves that no such request was made.
  expect(await visit(how).outcome()).toMatchObject(expected);
});

test("a refusal during the validation wins, and the reference that comes is revoked", async () => {
  const { page, outcome } = visit({ address: HANDOFF, answers: { [TOKEN]: allowed(FIRST) } });
  expect(page.__ksrAcquisitionConsentPending).toBe(true);
  // Dispatched before any promise callback can run, so the refusal is in place when the answer
  // with FIRST arrives. TOKEN is therefore revoked first, and FIRST on arrival.
  page.dispatchEvent(new CustomEvent("ksr:advertising-choice", { detail: { choice: "denied" } }));
  expect(await outcome()).toMatchObject({ choice: "denied", revoked: [TOKEN, FIRST], kept: [] });
});

test("five seconds of silence are no refusal", async () => {
  const limit = new AbortController();
  const timeout = vi.spyOn(AbortSignal, "timeout").mockReturnValue(limit.signal);
  const { page, outcome } = visit({ address: HANDOFF, answers: { [TOKEN]: null } });
  // The start has already called fetch synchronously, so the fake is listening when this abort
  // comes.
  limit.abort();
  expect(await outcome()).toMatchObject({ choice: null, failed: "unavailable" });
  // The single call with 5000 shows that no revocation, which has a limit of 3000, was sent. The
  // token stays on the page.
  expect([timeout.mock.calls, page.__ksrAcquisitionConsentHandoff]).toEqual([[[5000]], TOKEN]);
});
