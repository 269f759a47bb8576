// The content security policy of the windows' tab strip. The pages have `dashboardPolicy`.
import { inlineSources } from "../page-policy.ts";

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
