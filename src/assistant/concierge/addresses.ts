/*
 * Shortens web addresses for display and recognises Google files by host and path. Text that can't
 * be parsed comes back unchanged or counts as no match, so half-typed input never throws.
 */
import { completeAddress } from "@/kit/values/web-address";

export const parseAddress = (text: string): URL | null => (URL.canParse(text) ? new URL(text) : null);

const bareHost = (address: URL | null) => address?.host.replace(/^www\./i, "");

/**
 * `||` also covers addresses that parse but have no host, such as "mailto:" ones.
 */
export const hostOf = (text: string): string => bareHost(parseAddress(text)) || text;

export function shortPageAddress(text: string): string {
  const address = parseAddress(text);
  return address ? `${bareHost(address)}${address.pathname === "/" ? "" : address.pathname}` : text;
}

const ACCOUNT = String.raw`(/u/\d+)?`;
const OTHER_FILE = `^${ACCOUNT}/(spreadsheets|presentation|forms)`;

/**
 * The host can match only if parsing succeeded, so `address` isn't null in the second half.
 */
function isOnGoogleDocs(text: string, path: string): boolean {
  const address = parseAddress(completeAddress(text));
  return bareHost(address) === "docs.google.com" && new RegExp(path).test(address!.pathname);
}

export const isGoogleDoc = (text: string): boolean => isOnGoogleDocs(text, `^${ACCOUNT}/document/.`);

/** A Sheet, deck or form can be published, which makes it an ordinary web page. */
export const isUnpublishedGoogleFile = (text: string): boolean =>
  isOnGoogleDocs(text, `${OTHER_FILE}/.`) && !isOnGoogleDocs(text, `${OTHER_FILE}${ACCOUNT}/d/e(/|$)`);

export const isUnsupportedGoogleFile = (text: string): boolean =>
  hostOf(completeAddress(text)) === "drive.google.com" || isUnpublishedGoogleFile(text);
