// The content security policies of the packaged pages.
import { createHash } from "node:crypto";
import { settings } from "./settings";

/** The inline scripts and styles of a page, as sources that allow exactly these. */
function inline(html: string, element: "script" | "style"): string {
  const blocks = html.matchAll(new RegExp(`<${element}(?![^>]*\\ssrc=)[^>]*>([\\s\\S]*?)</${element}>`, "gi"));
  return [...blocks].map(([, text = ""]) => `'sha256-${createHash("sha256").update(text).digest("base64")}'`).join(" ");
}

/**
 * The dashboard shows pictures, maps, payment forms and previews from many hosts, but runs the scripts of few.
 * Styles may be inline: the interface sets positions and sizes that way.
 */
export function pagePolicy(html: string): string {
  return [
    `default-src 'self' https: data: blob: ${settings.webOrigin}`,
    `script-src 'self' ${settings.scriptOrigins.join(" ")} ${inline(html, "script")}`,
    "style-src 'self' https: 'unsafe-inline'",
    `connect-src 'self' https: wss: data: blob: ${settings.webOrigin}`,
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'self' https:",
    "frame-ancestors 'self'",
  ].join("; ");
}

export function stripPolicy(html: string): string {
  return [
    "default-src 'none'",
    `script-src ${inline(html, "script")}`,
    `style-src ${inline(html, "style")}`,
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join("; ");
}
