// Each of these loads only where it is configured, and no page waits for it.
import { appConfig } from "@/kernel/config";

declare global {
  interface Window {
    __ksrGtmRequested?: boolean;
    dataLayer?: unknown[];
  }
}

/** Resolves to the running reporter, or to nothing where there is none. */
export async function initErrorReporting() {
  if (!appConfig.SENTRY_DSN) return undefined;
  const reporter = await import("./error-reporter").catch(() => undefined);
  reporter?.startErrorReporter(appConfig.SENTRY_DSN);
  return reporter;
}

/** Its script reads the page's address, so it waits for one that holds no key. */
export async function loadGoogleTagManager(): Promise<void> {
  const { GTM_CONTAINER_ID: id, TAG_MANAGER_SCRIPT: address } = appConfig;
  if (!id) return;
  const redaction = await import("./report-redaction").catch(() => undefined);
  if (redaction?.redactReportUrl(location.href) !== location.href) return;
  if (window.__ksrGtmRequested || [...document.scripts].some(({ src }) => src.startsWith(address))) return;
  window.__ksrGtmRequested = true;
  (window.dataLayer ??= []).push({ "gtm.start": Date.now(), event: "gtm.js" });
  document.head.append(
    Object.assign(document.createElement("script"), { async: true, src: `${address}?${new URLSearchParams({ id })}` }),
  );
}
