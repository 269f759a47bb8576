// The content security policies of the packaged pages.
import { dashboardPolicy, inlineSources } from "../page-policy.ts";
import { settings } from "./settings";

/** A script that a setting of the pages names may run; its host's other scripts may not. */
const namedScripts = Object.entries(settings.pageConfig).flatMap(([name, address]) =>
  name.endsWith("_SCRIPT") && URL.canParse(address) ? address.replace(/[?#].*/, "") : [],
);

export const pagePolicy = (html: string): string =>
  dashboardPolicy(html, [...settings.scriptOrigins, ...namedScripts], settings.webOrigin);

export function stripPolicy(html: string): string {
  return [
    "default-src 'none'",
    `script-src ${inlineSources(html, "script")}`,
    `style-src ${inlineSources(html, "style")}`,
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join("; ");
}
