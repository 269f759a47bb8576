// In the desktop application a run goes on while the page that began it is loaded anew, by the user or by the run itself.
import type { getDesktop } from "@/kernel/desktop";
import { readRecord } from "@/kernel/api/loose-values";
import { appStore } from "@/kernel/store/store";
import { tabStorage } from "@/kit/browser/stored";
import { isFilledText } from "../protocol/outside-value";

export type Shell = NonNullable<ReturnType<typeof getDesktop>>["agent"];

/** Several people may use this computer, and each sees only their own runs. */
export const currentUserId = (): string => appStore.getState().auth.realUser?.id ?? "";

const KEY = "ksa-agent-shell-run";

export const rememberShellRun = (tabId: string, runId: string) =>
  tabStorage.write(KEY, JSON.stringify({ tabId, runId }));

/** The run that this page had begun, if it still goes on. What it asks while nobody listens can't be answered any more. */
export async function findShellRun(shell: Shell | undefined) {
  const { tabId, runId } = readRecord(tabStorage.readJson(KEY));
  if (!shell || !isFilledText(tabId) || !isFilledText(runId)) return undefined;
  const run = await shell.readPastRun(runId, currentUserId()).catch(() => null);
  if (!run || run.metadata.endedAt) return undefined;
  return { tabId, runId, hasAsked: String(run.events.at(-1)?.type).startsWith("awaiting_") };
}
