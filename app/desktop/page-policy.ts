// The content security policies of the packaged pages.
import { dashboardPolicy, inlineSources } from "../page-policy.ts";
import { settings } from "./settings";

export const pagePolicy = (html: string): string => dashboardPolicy(html, settings.scriptOrigins, settings.webOrigin);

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
