import { appConfig } from "./config";

const pageHost = (): string => globalThis.location?.hostname ?? "";

const labelsOf = (host: string): string[] =>
  host
    .toLowerCase()
    .replace(/^www\./, "")
    .split(".");

/** The name that a host is known by: "kestrune" of "www.kestrune.example". */
const getDomain = (host = pageHost()): string => labelsOf(host).at(-2) ?? "";

/** Whether the host is one of the product's own, and not its QA host. */
export function isKestruneHost(host = pageHost()): boolean {
  const { OWN_HOST, OWN_DOMAINS, QA_HOST_LABEL } = appConfig;
  if (OWN_HOST && host === OWN_HOST) return true;
  return OWN_DOMAINS.split(/[\s,]+/).includes(getDomain(host)) && labelsOf(host)[0] !== QA_HOST_LABEL;
}
