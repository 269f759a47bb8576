// The one Chromium in which all pages run. Its profile lies in the application's data, so storage outlives a run.
import { join } from "node:path";
import { type BrowserContext, chromium } from "playwright-core";
import { clockAhead, moveClock } from "../../../scripts/test-day.ts";
import { setup } from "./machine";

let running: BrowserContext | undefined;
export let defaultUserAgent = "";

export async function startChromium(): Promise<void> {
  running = await chromium.launchPersistentContext(join(setup.userData, "chromium"), {
    executablePath: setup.chromium,
    colorScheme: null,
    handleSIGINT: false,
    handleSIGTERM: false,
    args: [
      "--disable-quic",
      // Frames of other sites stay in their page's process, where its request hooks see them.
      "--disable-site-isolation-trials",
      // The pages of a scheme count as a public site here, which may not call this machine.
      "--ip-address-space-overrides=127.0.0.1:0=public",
      ...(setup.hasNetwork ? [] : ["--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost"]),
    ],
  });
  // The pages have the shell's time, which a test may have moved.
  await running.addInitScript(moveClock, clockAhead());
  await refuseStrayWindows(running);
}

/** Target ids of the pages that the shell made. */
export const ownTargets = new Set<string>();

/** Windows are the shell's to open: one that Chromium opens for a link is closed before it loads anything. */
async function refuseStrayWindows(context: BrowserContext): Promise<void> {
  const browser = await context.browser()?.newBrowserCDPSession();
  if (!browser) throw new Error("Chromium did not start");
  defaultUserAgent = (await browser.send("Browser.getVersion")).userAgent.replace("Headless", "");

  const judge = async (requestId: string, targetId: string): Promise<unknown> => {
    const target = ownTargets.has(targetId)
      ? null
      : await browser.send("Target.getTargetInfo", { targetId }).catch(() => null);
    if (target?.targetInfo.type !== "page") return browser.send("Fetch.continueRequest", { requestId });
    await browser.send("Fetch.failRequest", { requestId, errorReason: "Aborted" });
    return browser.send("Target.closeTarget", { targetId });
  };
  // Fails only for a page that has gone meanwhile.
  browser.on("Fetch.requestPaused", ({ requestId, frameId }) => void judge(requestId, frameId).catch(() => undefined));
  await browser.send("Fetch.enable", { patterns: [{ resourceType: "Document" }] });
}

export function theChromium(): BrowserContext {
  if (!running) throw new Error("The application is not running");
  return running;
}

export async function stopChromium(): Promise<void> {
  const context = running;
  running = undefined;
  await context?.close();
}
