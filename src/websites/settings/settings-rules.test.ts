/*
 * Checks the rules behind the settings without a screen or a server: which redirects are refused,
 * how a user's changes are laid over stored settings, what is read from sparse domain and media
 * records, and how far a domain is on its way to HTTPS. Most tests are tables of an input and its
 * expected result. What a server would send goes through `parse` first, so the record types'
 * defaults are tested as well.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { isPicture, SiteDomain, SiteMedia, type Site } from "../sites/site-records";
import { customDomainHttpsStep } from "./custom-domain-https";
import { validateRedirects } from "./redirects";
import { buildSettingsPatch, readSiteSettingsValues, settingsChangesOf } from "./site-settings-values";

test.each([
  ["/old", "/new", undefined],
  ["/old", "https://example.com/page", undefined],
  ["", "", undefined],
  ["/old", " ", "incomplete"],
  ["old", "/new", "from"],
  ["/", "/new", "from"],
  ["/old?page=2", "/new", "from"],
  ["/__admin", "/new", "from"],
  ["/old", "new", "to"],
  ["/old", "/new page", "to"],
  ["/old", "https://localhost/a.html", "to"],
  ["/old", "javascript:alert(1)", "to"],
  ["/old", "/old/", "to"],
  ["/old", "/old?again=1", "to"],
  ["/old", "https://hall.example/old", "to"],
  ["/shop", "/tickets", "to"],
  ["/tickets/", "/new", "duplicate"],
])("a redirect from '%s' to '%s'", (from, to, problem) => {
  const rows = [
    { from: "/tickets", to: "/shop" },
    { from, to },
  ];
  // Place 1 is the pair under test; without a problem the map has no entry for it. A circle marks
  // place 0 as well, which isn't looked at here.
  expect(validateRedirects(rows, "https://hall.example").get(1)).toBe(problem);
});

const siteWith = (settings: Site["settings"]) => ({ name: "Hall", settings });
/**
 * The form has no field for `code`, yet it must survive when the redirect is edited.
 */
const gigs = { from: "/gigs", to: "/whats-on", code: 302 };

test("only what the user has changed goes over the settings that others have saved", () => {
  const start = readSiteSettingsValues(
    siteWith({ social: { x: "x.example/hall" }, redirects: [gigs], footer_text: "Old", not_found_page_id: 7 }),
  );
  // The `x` address is left as it was, so it must not count as a change. The first redirect is
  // copied with its `stored` entry, the second is new and the third is blank.
  const changes = settingsChangesOf(start, {
    ...start,
    gtmId: "gtm-ab12",
    footerText: "",
    notFoundPageId: "",
    social: { ...start.social, instagram: "insta.example/hall" },
    redirects: [
      { ...start.redirects[0]!, to: "/visit" },
      { from: "/news/", to: "/blog" },
      { from: "", to: " " },
    ],
  });
  const theirs = { from: "/bar", to: "/visit" };
  // What others have saved since: a new `x` address, one more redirect and keys that the user's
  // form didn't start with.
  const stored = { social: { x: "x.example/new", y: 1 }, redirects: [gigs, theirs], events_source: "auto", gtm_id: "" };
  // The user's changes win where there are any: the id in capitals, null for what was cleared, the
  // new target for "/gigs" with its code kept. Everything else stays as the others left it, and
  // the blank row is dropped.
  expect(buildSettingsPatch(stored, changes)).toEqual({
    events_source: "auto",
    gtm_id: "GTM-AB12",
    footer_text: null,
    not_found_page_id: null,
    social: { x: "x.example/new", y: 1, instagram: "insta.example/hall" },
    redirects: [{ ...gigs, to: "/visit" }, theirs, { from: "/news/", to: "/blog" }],
  });
});

// The same facts come under several names, such as `records` and `dns_records`, and some must be
// concluded: a CNAME record makes a domain custom, and being primary makes it verified.
// `is_verified: false` holds even without records, whereas `verified: false` beside an empty list
// doesn't.
test.each([
  [{}, { isCustom: false, isVerified: true }],
  [{ is_verified: false }, { isCustom: false, isVerified: false }],
  [{ https: { secure: false } }, { isCustom: true, isVerified: false }],
  [{ records: [{ type: "CNAME" }] }, { isCustom: true, isVerified: false }],
  [
    { records: [{ type: "CNAME" }], is_primary: true },
    { isCustom: true, isVerified: true },
  ],
  [
    { records: [{ type: "CNAME" }], is_verified: true },
    { isCustom: true, isVerified: true },
  ],
  [
    { records: [{ host: "www", purpose: "certificate_authority" }], ownership_verified: true },
    { isVerified: true, records: [{ name: "www", purpose: "certificateAuthority" }] },
  ],
  [
    { dns_records: [{ type: "CNAME", name: "tickets" }], verified: false },
    { isCustom: true, isVerified: false, records: [{ name: "tickets" }] },
  ],
  [{ dns_records: [{ type: "CNAME" }], verified: true }, { isVerified: true }],
  [
    { dns_records: [], verified: false },
    { isCustom: false, isVerified: true },
  ],
])("a domain of which the server sends only %j", (sent, expected) => {
  expect(parse(SiteDomain, { id: 1, ...sent })).toMatchObject(expected);
});

// The content type outweighs the file name. Without one the ending decides, in capitals or not,
// and a name without an ending passes as a picture.
test.each([
  [{ content_type: "image/png", file_name: "a.pdf" }, true],
  [{ content_type: "application/pdf", file_name: "a.png" }, false],
  [{ file_name: "stage.JPG" }, true],
  [{ file_name: "plan.pdf" }, false],
  [{ file_name: "Stage at night" }, true],
])("whether %j is a picture: %s", (sent, expected) => {
  expect(isPicture(parse(SiteMedia, { id: 1, ...sent }))).toBe(expected);
});

const progress = { secure: false, routingPending: false, state: null, recordsReady: true };
// The order of the checks matters: `secure` beats `routingPending`, which beats the state. Missing
// records count only after the known states, so "validating" gives "checking" but "requested"
// gives "preparing".
test.each<[SiteDomain["https"], string | null]>([
  [null, null],
  [progress, "waiting"],
  [{ ...progress, secure: true, routingPending: true }, "secure"],
  [{ ...progress, routingPending: true, state: "active" }, "almostDone"],
  [{ ...progress, state: "validating", recordsReady: false }, "checking"],
  [{ ...progress, state: "requested", recordsReady: false }, "preparing"],
])("a domain with %o is at '%s'", (https, step) => {
  expect(customDomainHttpsStep({ isCustom: true, https })).toBe(step);
});
