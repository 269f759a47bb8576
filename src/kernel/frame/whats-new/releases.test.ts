import { expect, test } from "vitest";
import { listWhatsNewReleases, releasesAfter, type ReleaseOptions, type WhatsNewEntry } from "./releases";

const note = (availableDate: string, more?: Partial<WhatsNewEntry>) => ({ availableDate, title: "Title", summary: "Summary", ...more });

const entries = {
  "2026-01-05-old": note("2026-01-05", { link: { label: "Open", url: "/events" }, translations: { de: { title: "Titel", link: { label: "Öffnen" } } } }),
  "2026-02-01-capital": note("2026-02-01", { audience: "capitalProviderPortal" }),
  "2026-01-01-today": note("2026-03-01", { kestruneOnly: true }),
  "2026-03-02-tomorrow": note("2026-03-02"),
};

const list = (options?: Partial<ReleaseOptions>, language = "en-GB") =>
  listWhatsNewReleases(entries, language, { includeUpcoming: false, audiences: [], isPartnerDomain: false, today: "2026-03-01", ...options });

const slugs = (releases: { id: string }[]) => releases.map(({ id }) => id.slice(11));

test.each<[Partial<ReleaseOptions>, string[]]>([
  [{}, ["today", "old"]],
  [{ includeUpcoming: true }, ["tomorrow", "today", "old"]],
  [{ audiences: ["capitalProviderPortal"] }, ["today", "capital", "old"]],
  [{ isPartnerDomain: true }, ["old"]],
])("who reads which release: %o", (options, expected) => expect(slugs(list(options))).toEqual(expected));

test("a translation replaces the texts it has, and leaves the link's address", () => {
  expect(list({}, "de").at(-1)).toMatchObject({ title: "Titel", summary: "Summary", link: { label: "Öffnen", url: "/events" } });
});

test.each([
  ["2026-01-05-old", ["today"]],
  ["2026-01-01-today", []],
  ["2026-02-01-capital", ["today"]],
])("unread after %s, never an upcoming one", (mark, unread) => {
  expect(slugs(releasesAfter(list({ includeUpcoming: true }), mark))).toEqual(unread);
});
