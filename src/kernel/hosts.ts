// The boot page's own script uses this too, so it reads the build's settings and imports nothing.
const OWN_DOMAINS: string[] = (import.meta.env.VITE_OWN_DOMAINS ?? "kestrune").split(",");
const QA_HOST_LABEL: string = import.meta.env.VITE_QA_HOST_LABEL ?? "qa";

const pageHost = (): string => globalThis.location?.hostname ?? "";

/** The setting `OWN_HOST`. */
const namedOwnHost = (): string | undefined =>
  JSON.parse(globalThis.document?.getElementById("app-config")?.textContent || "{}").OWN_HOST ??
  import.meta.env.VITE_OWN_HOST;

const labelsOf = (host: string): string[] =>
  host
    .toLowerCase()
    .replace(/^www\./, "")
    .split(".");

/** The name that a host is known by: "kestrune" of "www.kestrune.example". */
const getDomain = (host = pageHost()): string => labelsOf(host).at(-2) ?? "";

/** Whether the host is one of the product's own, and not its QA host. */
export const isKestruneHost = (host = pageHost()): boolean =>
  host === namedOwnHost() || (OWN_DOMAINS.includes(getDomain(host)) && labelsOf(host)[0] !== QA_HOST_LABEL);
