// The content security policy of the dashboard's page, in the desktop application and on the web.
import { createHash } from "node:crypto";

/** The outside services whose scripts the pages load wherever they run. */
export const SCRIPT_ORIGINS = [
  "https://maps.googleapis.com",
  "https://maps.gstatic.com",
  "https://js.stripe.com",
  "https://connect-js.stripe.com",
  "https://static.airwallex.com",
  "https://static-demo.airwallex.com",
  "https://static.sandbox.airwallex.com",
  "https://challenges.cloudflare.com",
  "https://static.zdassets.com",
  "https://js.chilipiper.com",
  "https://payment-wrapper.liteapi.travel",
];

/** The inline scripts or styles of a page, as sources that allow exactly these. */
export function inlineSources(html: string, element: "script" | "style"): string {
  const blocks = html.matchAll(new RegExp(`<${element}(?![^>]*\\ssrc=)[^>]*>([\\s\\S]*?)</${element}>`, "gi"));
  return [...blocks].map(([, text = ""]) => `'sha256-${createHash("sha256").update(text).digest("base64")}'`).join(" ");
}

/**
 * The dashboard shows pictures, maps, payment forms and previews from many hosts, but runs the scripts of few.
 * Styles may be inline: the interface sets positions and sizes that way.
 */
export function dashboardPolicy(html: string, scriptOrigins: string[], apiOrigin: string): string {
  return [
    `default-src 'self' https: data: blob: ${apiOrigin}`,
    `script-src 'self' ${scriptOrigins.join(" ")} ${inlineSources(html, "script")}`,
    "style-src 'self' https: 'unsafe-inline'",
    `connect-src 'self' https: wss: data: blob: ${apiOrigin}`,
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'self' https:",
    "frame-ancestors 'self'",
  ].join("; ");
}
