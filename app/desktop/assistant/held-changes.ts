// A switch, a menu's entry or a choice may change something at once, without a form. Such a change that the model sets off
// waits in the page until the user has approved it: the pages ask `__ksMayChange` before they send one.
import { setTimeout as pause } from "node:timers/promises";
import type { AgentRun } from "./agent-run";
import { look, type DrivenTab } from "./computer";
import { inPage } from "./in-page";
import type { ToolCall } from "../../../src/assistant/protocol/run-loop";
import type { AgentToolResult } from "../../../src/assistant/protocol/run-records";

const TAKES_EFFECT = "This takes effect at once.";
/** The arrow keys move a set or a place on a map. The pages save that once the keys have rested. */
const ARROW = /(up|down|left|right)$/i;
const KEYS_REST_MS = 800;

/** What one call set off. */
interface Hold {
  settles: ((isApproved: boolean) => void)[];
  /** False once nothing more is held. */
  isAnythingHeld: Promise<boolean>;
  end(): void;
}

declare global {
  interface Window {
    __ksHolds?: Map<string, Hold>;
  }
}

/** Carries out a call that the user hasn't approved, and asks once it turns out to change something. */
export async function holdingChanges(
  run: AgentRun,
  tab: DrivenTab,
  { toolId, toolName, input }: ToolCall,
  carryOut: () => Promise<AgentToolResult>,
): Promise<AgentToolResult> {
  async function isApproved(askId: string): Promise<boolean> {
    const answer = await run.waits.forApproval(run, askId, toolName, input, TAKES_EFFECT);
    await inPage(tab.page, settleHeld, toolId, answer).catch(() => undefined);
    return answer;
  }

  await inPage(tab.page, holdChanges, toolId);
  const result = await carryOut();
  if (/key/.test(String(input.action)) && ARROW.test(String(input.text))) await pause(KEYS_REST_MS);
  // The page may have gone, and what waited in it with it.
  if (await inPage(tab.page, stopHolding, toolId).catch(() => false)) {
    if (!(await isApproved(toolId))) return { ok: false, error: "The user did not approve this." };
    await pause(500);
    return { ...result, ...(await look(tab, result.summary ?? toolName)) };
  }
  void inPage(tab.page, nextHeld, toolId).then(
    (isHeld) => isHeld && isApproved(`${toolId}-late`),
    () => undefined,
  );
  return result;
}

// These run in the page.

/** Lets everything go ahead that isn't held yet. */
export function endHolds(): void {
  for (const hold of window.__ksHolds?.values() ?? []) hold.end();
}

function holdChanges(id: string): void {
  const holds = (window.__ksHolds ??= new Map());
  for (const earlier of holds.values()) earlier.end();
  const settles: Hold["settles"] = [];
  let tell = (_isHeld: boolean): void => undefined;
  const isAnythingHeld = new Promise<boolean>((resolve) => (tell = resolve));
  const mayChange = () =>
    new Promise<boolean>((resolve) => {
      settles.push(resolve);
      tell(true);
    });
  window.__ksMayChange = mayChange;
  function end(): void {
    if (window.__ksMayChange === mayChange) delete window.__ksMayChange;
    tell(false);
  }
  holds.set(id, { settles, isAnythingHeld, end });
}

/** Whether anything waits; then what the user does from now on goes ahead. */
function stopHolding(id: string): boolean {
  const hold = window.__ksHolds?.get(id);
  if (!hold?.settles.length) return false;
  hold.end();
  return true;
}

/** A change may start late, such as one that waits for the typing to end. What the user sets off is none of the call's. */
function nextHeld(id: string): Promise<boolean> | boolean {
  const hold = window.__ksHolds?.get(id);
  if (!hold) return false;
  const signs = ["pointerdown", "keydown"];
  function onInput({ target }: Event): void {
    if (!(target instanceof Element && target.closest("[data-ksa-panel]"))) hold?.end();
  }
  for (const sign of signs) addEventListener(sign, onInput, true);
  setTimeout(hold.end, 10_000);
  return hold.isAnythingHeld.finally(() => {
    for (const sign of signs) removeEventListener(sign, onInput, true);
  });
}

function settleHeld(id: string, isApproved: boolean): void {
  const hold = window.__ksHolds?.get(id);
  hold?.end();
  for (const settle of hold?.settles ?? []) settle(isApproved);
  window.__ksHolds?.delete(id);
}
