/*
 * Reports failures of the main process by two routes to the address in the settings. Errors and
 * rejections in scripts go through a client that sends with Electron's own fetch, while crashes of
 * the runtime are uploaded by crashReporter to an address built from the same DSN. Both routes
 * carry the same tags and the same installation id, which a file in the user data folder keeps
 * from one start to the next. The client is made current before the handlers are attached, since
 * captureException hands its events to the current one.
 */
import { randomUUID } from "node:crypto";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import {
  captureException,
  captureSession,
  createStackParser,
  createTransport,
  endSession,
  getIsolationScope,
  makeDsn,
  setCurrentClient,
  startSession,
} from "@sentry/core";
import { nodeStackLineParser, ServerRuntimeClient } from "@sentry/core/server";
import { app, crashReporter, net } from "electron";
import { settings } from "./settings";

/** Reports failures of the main process; without an address for them nothing is collected. */
export function initCrashReports(): void {
  // An unset address and one that makeDsn can't parse both end here, before an installation id is
  // read or written.
  const dsn = settings.crashReportDsn && makeDsn(settings.crashReportDsn);
  if (!dsn) return;
  const tags = buildTags();
  const userId = installationId();

  const client = new ServerRuntimeClient({
    dsn: settings.crashReportDsn,
    release: app.getVersion(),
    environment: tags.package_type,
    platform: "node",
    integrations: [],
    stackParser: createStackParser(nodeStackLineParser()),
    transport: (options) =>
      createTransport(options, async ({ body }) => {
        // No request can be sent earlier.
        await app.whenReady();
        const answer = await net.fetch(options.url, {
          method: "POST",
          body: typeof body === "string" ? body : new Uint8Array(body),
        });
        // The transport looks these two headers up by their lower-case names to hold events back
        // while the server limits them.
        return {
          statusCode: answer.status,
          headers: {
            "x-sentry-rate-limits": answer.headers.get("x-sentry-rate-limits"),
            "retry-after": answer.headers.get("retry-after"),
          },
        };
      }),
  });
  setCurrentClient(client);
  client.init();
  getIsolationScope().setUser({ id: userId }).setTags(tags);

  // The session is sent at once and closed on "will-quit", so a run that dies before that leaves
  // its session without a regular end.
  startSession();
  captureSession();
  app.on("will-quit", () => endSession());

  // Watches only: the runtime goes on to show the failure as it would without reports.
  process.on("uncaughtExceptionMonitor", (error) => captureException(error));
  // Unlike the monitor above, a listener for this event replaces the runtime's own handling, so
  // without the line below the rejection would not show on the console.
  process.on("unhandledRejection", (reason) => {
    console.error("[shell] unhandled rejection:", reason);
    captureException(reason);
  });

  // Crashes of the runtime itself, which no script lives to report.
  crashReporter.start({
    submitURL: `${dsn.protocol}://${dsn.host}/api/${dsn.projectId}/minidump/?sentry_key=${dsn.publicKey}`,
    globalExtra: { ...tags, user_id: userId },
  });
}

/**
 * Strings only, since crashReporter takes nothing else as extra values. The package type also
 * serves as the client's environment.
 */
function buildTags(): Record<string, string> {
  const { electron = "", chrome = "", node } = process.versions;
  return {
    process: "main",
    platform: process.platform,
    arch: process.arch,
    electron,
    chrome,
    node,
    app_version: app.getVersion(),
    package_type: app.isPackaged ? "packaged" : "dev",
  };
}

/** Tells installations apart without saying whose they are. */
function installationId(): string {
  const file = join(app.getPath("userData"), "installation-id");
  try {
    return readFileSync(file, "utf8");
  } catch {
    // The first start finds no file and lands here, as does any other failed read, which gives the
    // installation a new id.
    const id = randomUUID();
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, id);
    return id;
  }
}
