/*
 * Starts Sentry so that nothing is sent unredacted: `redactReport` runs on events as a processor
 * and on spans as `beforeSendSpan`. `reportInformation` goes through the same client, so it sends
 * something only once `startErrorReporter` has run.
 */
import { addEventProcessor, browserTracingIntegration, captureMessage, init } from "@sentry/react";
import { redactReport } from "./report-redaction";
import { APP_VERSION } from "./useAppVersionCheck";

export function startErrorReporter(dsn: string): void {
  init({
    dsn,
    // Sessions are tracked only for a named release.
    release: APP_VERSION || undefined,
    // What is written to the console may hold whole records.
    integrations: (usual) => [...usual.filter(({ name }) => name !== "Console"), browserTracingIntegration()],
    tracesSampleRate: 0.1,
    beforeSendSpan: redactReport,
    ignoreErrors: [
      "ResizeObserver loop completed with undelivered notifications.",
      "Invalid call to runtime.sendMessage(). Tab not found.",
      "Cannot read properties of null (reading 'sequence')",
      /^Network Error$/,
    ],
  });
  // Processors see transactions as well as errors, which `beforeSend` would not.
  addEventProcessor(redactReport);
}

export const reportInformation = (message: string, extra: Record<string, unknown>): void =>
  void captureMessage(message, { level: "info", extra });
