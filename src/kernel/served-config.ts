// Apart from config.ts, whose long list the boot page's consent script doesn't need.

/** Whoever serves the boot page may write settings into it; a build has written its own there. */
export function readServedConfig<Config>(): Partial<Config> {
  const text = typeof document === "undefined" ? null : document.getElementById("app-config")?.textContent;
  return text ? (JSON.parse(text) as Partial<Config>) : {};
}

/** The product's main and its short web domain, unless the settings name others. */
export const WEB_DOMAINS = { WEB_DOMAIN: "kestrune.example", SHORT_WEB_DOMAIN: "ksr.example" };
