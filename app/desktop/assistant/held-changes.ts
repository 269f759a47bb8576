// A switch, a menu's entry or a choice may change something at once, without a form. Such a change that the model sets off
// waits in the page until the user has approved it: the pages ask `__ksMayChange` before they send one.
import { setTimeout as pause } from "node:timers/promises";
import type { AgentRun } from "./agent-run";
import { look, type DrivenTab } from "./computer";
import { inPage } from "./in-page";
import type { ToolCall } from "../../../src/assistant/protocol/run-loop";
import type { AgentToolResult } from "../../../src/assistant/protocol/run-records";

const TAKES_EFFECT = "This takes effect at once.";

/** Carries out a call that the user hasn't approved, and asks once it turns out to change something. */
export async function holdingChanges(
  run: AgentRun,
  tab: DrivenTab,
  { toolId, toolName, input }: ToolCall,
  carryOut: () => Promise<AgentToolResult>,
): Promise<AgentToolResult> {
  await inPage(tab.page, holdChanges);
  const result = await carryOut();
  // The page may have gone, and what waited in it with it.
  const isHolding = await inPage(tab.page, stopHolding).catch(() => false);
  const isApproved = isHolding && (await run.waits.forApproval(run, toolId, toolName, input, TAKES_EFFECT));
  await inPage(tab.page, settleHeld, isApproved).catch(() => undefined);
  if (!isHolding) return result;
  if (!isApproved) return { ok: false, error: "The user did not approve this." };
  await pause(500);
  return { ...result, ...(await look(tab, result.summary ?? toolName)) };
}

// These run in the page.

function holdChanges(): void {
  const held: ((isApproved: boolean) => void)[] = [];
  Object.assign(window, {
    __ksHeldChanges: held,
    __ksMayChange: () => new Promise<boolean>((resolve) => void held.push(resolve)),
  });
}

/** Whether anything waits. What the user does from now on goes ahead. */
function stopHolding(): boolean {
  delete window.__ksMayChange;
  return Reflect.get(window, "__ksHeldChanges")?.length > 0;
}

function settleHeld(isApproved: boolean): void {
  for (const settle of Reflect.get(window, "__ksHeldChanges") ?? []) settle(isApproved);
  Reflect.deleteProperty(window, "__ksHeldChanges");
}
