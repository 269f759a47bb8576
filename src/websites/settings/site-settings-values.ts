/*
 * Turns a website's stored settings into the values of a form, and the edited form back into
 * settings to send. `readSiteSettingsValues` gives the starting values, `settingsChangesOf`
 * compares them with the edited ones and names what differs by its stored key, and
 * `buildSettingsPatch` lays those changes over the settings stored last. Maps such as `social`
 * travel as their changed keys alone. Redirects travel as a pair of lists, before and after, so
 * that they can be merged with a list that has changed meanwhile.
 */
import { isObject, readRecord, readText } from "@/kernel/api/loose-values";
import { changesOf, isSame } from "@/kernel/form/form-values";
import { mergeRowLists } from "../saving/merge-lists";
import type { Site } from "../sites/site-records";
import { normalizeAddress, readRedirects, type Redirect } from "./redirects";

export const NETWORKS = [
  "instagram",
  "facebook",
  "tiktok",
  "x",
  "youtube",
  "spotify",
  "soundcloud",
  "linkedin",
] as const;
const CONTACTS = ["email", "phone", "address"] as const;
export const AUTOPILOT_JOBS = ["list_new_events", "alt_text"] as const;

type Settings = Record<string, unknown>;

const textOf = (value: unknown) => (typeof value === "string" ? value : "");

/**
 * Gives a value for every listed key and leaves out keys of the map that aren't listed. A missing
 * key is read as `undefined`, which the readers used here turn into "" or `false`, so the form
 * never meets a gap.
 */
function pick<Key extends string, Value>(keys: readonly Key[], map: unknown, read: (value: unknown) => Value) {
  const values = readRecord(map);
  return Object.fromEntries(keys.map((key) => [key, read(values[key])])) as Record<Key, Value>;
}

/** A website's settings as their form shows them. */
export const readSiteSettingsValues = ({ name, settings }: Pick<Site, "name" | "settings">) => ({
  name,
  faviconUrl: textOf(settings.favicon_url),
  social: pick(NETWORKS, settings.social, textOf),
  contact: pick(CONTACTS, settings.contact, textOf),
  footerText: textOf(settings.footer_text),
  gtmId: textOf(settings.gtm_id),
  removeBranding: settings.remove_branding === true,
  notifyEmail: textOf(settings.notify_email),
  autopilot: pick(AUTOPILOT_JOBS, settings.autopilot, (value) => value === true),
  /** "" for the standard message. */
  notFoundPageId: readText(settings.not_found_page_id) ?? "",
  redirects: readRedirects(settings.redirects),
});
type SiteSettingsValues = ReturnType<typeof readSiteSettingsValues>;

/**
 * Form names against stored keys. `gtmId` is here too, so that emptying it stores null.
 */
const TEXTS = { faviconUrl: "favicon_url", footerText: "footer_text", notifyEmail: "notify_email", gtmId: "gtm_id" };
const GROUPS = ["social", "contact", "autopilot"] as const;

/** An emptied text is kept as none. */
const toStored = (value: unknown) => (typeof value === "string" ? value.trim() || null : value);

/**
 * Drops rows with both sides blank but keeps half-filled ones. `stored` is spread first, so that
 * other fields of the entry survive and the edited addresses win.
 */
const toEntries = (rows: Redirect[]) =>
  rows
    .filter(({ from, to }) => from.trim() || to.trim())
    .map(({ from, to, stored }): Settings => ({ ...stored, from: from.trim(), to: to.trim() }));

/** What the user has changed, under the server's names: the list of redirects as it was and is, of a map only some keys. */
export function settingsChangesOf(start: SiteSettingsValues, now: SiteSettingsValues): Settings {
  // A changed `name` isn't passed on, as it belongs to the website and not to its settings.
  const changed = changesOf(start, now);
  const changes: Settings = {};
  for (const [name, key] of Object.entries(TEXTS))
    if (name in changed) changes[key] = toStored(now[name as keyof typeof TEXTS]);
  // Runs after the loop to replace its value: " gtm-ab1 " was set as "gtm-ab1" and becomes
  // "GTM-AB1". For "" it is skipped, and the null from the loop stays.
  if (changed.gtmId) changes.gtm_id = changed.gtmId.trim().toUpperCase();
  if ("removeBranding" in changed) changes.remove_branding = now.removeBranding;
  // "42" becomes 42, and "" becomes null for the standard message.
  if ("notFoundPageId" in changed) changes.not_found_page_id = now.notFoundPageId ? Number(now.notFoundPageId) : null;
  // Clearing one network gives `{ social: { instagram: null } }`, so the other networks aren't
  // touched by the patch. The booleans of `autopilot` pass through `toStored` as they are.
  for (const group of GROUPS)
    if (group in changed)
      changes[group] = Object.fromEntries(
        Object.entries(changesOf<Settings>(start[group], now[group])).map(([key, value]) => [key, toStored(value)]),
      );
  // Both lists are tidied before they are compared, so adding an empty row or a trailing space is
  // no change.
  const [before, after] = [toEntries(start.redirects), toEntries(now.redirects)];
  if (!isSame(before, after)) changes.redirects = { before, after };
  return changes;
}

/** The whole settings to send: those stored last, with the user's changes over them. */
export function buildSettingsPatch(stored: Settings, changes: Settings): Settings {
  // The pair of lists is taken out first, as it isn't in the stored form and would otherwise be
  // laid over like a map.
  const { redirects, ...others } = changes;
  // Maps are merged key by key: `{ x: null }` over `{ instagram: "a", x: "b" }` gives `{
  // instagram: "a", x: null }`. Any other value replaces the stored one.
  const laidOver = Object.entries(others).map(([key, value]) => [
    key,
    isObject(value) ? { ...readRecord(stored[key]), ...value } : value,
  ]);
  // Later keys win, and stored settings the form doesn't know are sent back unchanged.
  const patch = { ...stored, ...Object.fromEntries(laidOver) } as Settings;
  if (redirects) {
    const { before, after } = redirects as { before: Settings[]; after: Settings[] };
    // The list as it is stored now, which may differ from `before` if someone else has saved since
    // the form was opened.
    const current = readRedirects(stored.redirects).map((row) => row.stored!);
    // Rows are matched by their normalised `from`, so a row whose `from` has been edited counts as
    // another row.
    patch.redirects = mergeRowLists(before, after, current, ({ from }) => normalizeAddress(String(from)));
  }
  return patch;
}
