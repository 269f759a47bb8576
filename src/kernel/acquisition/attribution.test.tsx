/*
 * Checks how the attribution module remembers where a visitor came from across page loads, consent
 * choices and time. Each test loads the module afresh through newPage, while storage and history
 * carry over from one load to the next as they would in a tab. The hook below puts the clock, both
 * storages and the address back, so that no test sees another's visit.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
  sessionStorage.clear();
  history.replaceState(null, "", "/");
});

const DAY = 86_400_000;
const REFERENCE = "b".repeat(64);
const GRANTED = { advertisingChoice: "granted", consent: "granted" } as const;
const stored = () => localStorage.getItem("ksrAcquisitionAttribution");

function newPage() {
  // Resetting the registry makes the import run the module again, so its in-memory record,
  // withheld and signupValues start empty.
  vi.resetModules();
  return import("./attribution");
}

test("an advert's click is stored only with consent, and forgotten with a refusal", async () => {
  const { getSignupAttribution } = await newPage();
  const values = { gclid: "7", utm_source: "google" };
  expect(getSignupAttribution({ consent: "denied", search: "?gclid=7&utm_source=google" })).toEqual(values);
  expect(stored()).toBeNull();
  expect(getSignupAttribution(GRANTED)).toEqual(values);
  expect(stored()).toContain("gclid");
  const state = { signupAttribution: { ...values, advertisingConsentReference: REFERENCE } };
  // The reference in the state is well formed, yet the refusal strips it along with the click id.
  // The mark it leaves in the tab makes the next page drop it too.
  expect(getSignupAttribution({ advertisingChoice: "denied", state })).toEqual({ utm_source: "google" });
  expect(stored()).toBeNull();
  expect((await newPage()).resolveSignupAttribution({ state })).toEqual({ utm_source: "google" });
});

test("a page that asks before a returning visitor's consent is confirmed loses nothing", async () => {
  (await newPage()).getAcquisitionAttribution({ ...GRANTED, search: "?gclid=7" });
  const { getAcquisitionAttribution } = await newPage();
  expect(getAcquisitionAttribution({ consent: "denied" })).toEqual({});
  expect(stored()).toBeNull();
  // The denied call took the record out of storage but held it in memory, from where the grant
  // brings it back.
  expect(getAcquisitionAttribution(GRANTED)).toEqual({ gclid: "7" });
  expect(stored()).toContain("gclid");
});

test.each([
  ["?gclid=7", {}],
  ["?gclid=8", { gclid: "8" }],
])("the thirty days run from the first visit with the same values: %s", async (search, left) => {
  vi.useFakeTimers({ toFake: ["Date"] });
  (await newPage()).getAcquisitionAttribution({ ...GRANTED, search: "?gclid=7" });
  vi.setSystemTime(Date.now() + 20 * DAY);
  (await newPage()).getAcquisitionAttribution({ ...GRANTED, search });
  // This is day 31: a repeated 7 kept its first date and has expired, while 8 was dated on day 20
  // and is 11 days old.
  vi.setSystemTime(Date.now() + 11 * DAY);
  expect((await newPage()).getAcquisitionAttribution(GRANTED)).toEqual(left);
});

test("the address loses only its attribution, which the tab keeps until another page converts", async () => {
  history.replaceState({ usr: 1 }, "", "/welcome?b=2&utm_source=flyer&a=1#two%20words");
  (await newPage()).captureSignupAttribution();
  expect([location.search, location.hash, history.state]).toEqual(["?b=2&a=1", "#two%20words", { usr: 1 }]);
  const { resolveSignupAttribution: resolve } = await newPage();
  expect(resolve({ hash: "#referrer=blog" })).toEqual({ utm_source: "flyer", referrer: "blog" });
  // A conversionPage in the address starts a new set, so the flyer and the blog of the earlier
  // calls are dropped.
  expect(resolve({ search: "?conversionPage=/pricing" })).toEqual({ conversionPage: "/pricing" });
});

test.each([
  ["/start?utm_source=own#top", { utm_source: "ad", gclid: "7" }, "/start?utm_source=own&gclid=7#top"],
  ["/start", { advertisingConsentReference: REFERENCE }, `/start#advertisingConsentReference=${REFERENCE}`],
  ["/start", { advertisingConsentReference: "short" }, "/start"],
])("%s is given what it lacks", async (address, values, expected) => {
  expect((await newPage()).appendAttributionToUrl(address, values)).toBe(expected);
});
