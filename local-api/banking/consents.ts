/*
 * Draws up the agreements to be accepted for a purpose and a country, serves them, and refuses a
 * request that hasn't accepted them. No consent is stored here: `checkConsent` builds the manifest
 * afresh and compares its hashes with those sent back. The routes give out the same manifest, and
 * a page for each title.
 */
import { createHash } from "node:crypto";
import { html } from "hono/html";
import { userOf, type Api } from "../api.ts";
import { outsidePage } from "../outside/frame.ts";
import type { World } from "../world.ts";
import { BANK, bankingBrandFor } from "./account.ts";
import { CAPITAL_CONFIG } from "./capital/config.ts";
import { bankRefusal } from "./wire.ts";

/**
 * Goes into the manifest's hash and into each document's, so with a new version the acceptances of
 * the earlier one fail in `checkConsent`.
 */
const VERSION = "2026-09";
const TERMS_PATH = "/_outside/bank/terms";
/** The bank has no agreements for these. */
const UNSERVED_COUNTRIES = ["AQ", "KP"];

const TITLES = {
  account: "Account terms",
  cardholder: "Cardholder terms",
  privacy: "Privacy notice",
  fees: "Schedule of fees",
};

const sha256 = (text: string) => createHash("sha256").update(text).digest("hex");

/** The agreements for a purpose: "cardholder", or else opening an account. */
export function consentManifest(world: World, purpose = "", countryCode = "", locale = "en-GB") {
  if (!/^[A-Z]{2}$/.test(countryCode) || UNSERVED_COUNTRIES.includes(countryCode))
    throw bankRefusal(422, "CONSENT_NOT_AVAILABLE", "There are no agreements for this country");
  const terms = purpose === "cardholder" ? "cardholder" : "account";
  // The locale stays out of the hash: `checkConsent` passes none, and must still arrive at the id
  // that was given out in another locale.
  return {
    manifest_id: sha256(`${terms} ${countryCode} ${VERSION}`),
    locale,
    agreements: ([terms, "privacy", "fees"] as const).map((id) => ({
      id,
      version: VERSION,
      document_sha256: sha256(`${id} ${VERSION}`),
      required: id !== "fees",
      title: TITLES[id],
      url: `${world.origin}${TERMS_PATH}/${id}`,
    })),
  };
}

export interface SentConsent {
  manifest_id?: string;
  acceptances?: { agreement_id?: string; document_sha256?: string; accepted?: boolean }[];
}

/** Refuses unless every required agreement of this purpose and country is accepted as it now reads. */
export function checkConsent(world: World, purpose: string, countryCode: string, sent?: SentConsent | null): void {
  const { manifest_id, agreements } = consentManifest(world, purpose, countryCode);
  const accepted = sent?.acceptances?.filter((each) => each.accepted === true).map((each) => each.document_sha256);
  // Documents are matched by hash; `agreement_id` isn't read. Without acceptances `accepted` is
  // undefined and the required ones fail, while "fees" may be left out.
  const isComplete = agreements.every((each) => !each.required || accepted?.includes(each.document_sha256));
  // The privacy notice has the same hash for every country, so it is the manifest's id that ties a
  // consent to its country and purpose.
  if (sent?.manifest_id !== manifest_id || !isComplete)
    throw bankRefusal(422, "CONSENT_REQUIRED", "Accept every required agreement to continue");
}

export function addConsents({ app, world }: Api): void {
  app.get("/api/banking/config", (c) => {
    userOf(c, world);
    return c.json({ versioned_consent_enabled: true, ...CAPITAL_CONFIG });
  });
  app.get(`${BANK}/consent-manifest`, (c) => {
    bankingBrandFor(c);
    const { purpose, country_code, locale } = c.req.query();
    return c.json(consentManifest(world, purpose, country_code, locale));
  });
  for (const [id, title] of Object.entries(TITLES))
    app.get(`${TERMS_PATH}/${id}`, (c) =>
      c.html(outsidePage(title, html`<article>Version ${VERSION}. The bank's own text would stand here.</article>`)),
    );
}
