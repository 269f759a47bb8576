// The assistant's mouse and keyboard: native input events on the tab that a run drives, each followed by a picture.
import { setTimeout as pause } from "node:timers/promises";
import type { MouseInputEvent, WebContents } from "electron";
import { isAppAddress } from "../addresses";
import { captureTab, withoutPanel } from "./capture";
import { inPage } from "./in-page";
import { keyCodeOf, parseKeyPress } from "./keyboard";
import { failureMessage, isFilledText } from "../../../src/assistant/protocol/outside-value";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";

interface Point {
  x: number;
  y: number;
}

/** The tab that started a run. It stays the one that is driven, whichever tab the user looks at. */
export interface DrivenTab {
  readonly page: WebContents;
  /** The end of the run. */
  readonly signal: AbortSignal;
  /** Where the pointer was last, in the page's pixels. */
  lastCursor: Point;
  /** Pixels of the last picture for each of the page's; the model's coordinates are the picture's. */
  scale: number;
}

export interface ActionResult {
  error?: string;
  screenshot?: string;
  summary?: string;
  data?: PlainRecord;
}

const IN_FRAME = "That is a frame inside the page, which only the user may use. Ask them with request_help.";

type Action = (tab: DrivenTab, input: PlainRecord, name: string) => Promise<ActionResult>;

const ACTIONS = new Map<unknown, Action>([
  ["screenshot", (tab) => look(tab, "screenshot")],
  ["left_click", click("left")],
  ["right_click", click("right")],
  ["middle_click", click("middle")],
  ["double_click", click("left", 2)],
  ["triple_click", click("left", 3)],
  ["mouse_move", movePointer],
  ["left_click_drag", drag],
  ["type", type],
  ["key", pressKey],
  ["hold_key", holdKey],
  ["scroll", scroll],
  ["wait", wait],
  ["cursor_position", async (tab) => ({ summary: cursorSummary(tab) })],
]);

/** The tab of a run that begins, with the pointer in the middle of its page. */
export async function driveTab(page: WebContents, signal: AbortSignal): Promise<DrivenTab> {
  const middle = await inPage(page, () => [innerWidth / 2, innerHeight / 2]).catch(() => null);
  const [x, y] = pairOf(middle) ?? [0, 0];
  return { page, signal, lastCursor: { x: Math.round(x), y: Math.round(y) }, scale: 1 };
}

/** Never fails: the model reads what went wrong and can react. */
export async function runComputerAction(tab: DrivenTab, input: PlainRecord): Promise<ActionResult> {
  const action = ACTIONS.get(input.action);
  if (!action) return { error: `Unsupported action: ${String(input.action)}` };
  try {
    return await action(tab, input, String(input.action));
  } catch (failure) {
    return { error: failureMessage(failure) };
  }
}

export async function look(tab: DrivenTab, summary: string): Promise<ActionResult> {
  const { png, scale } = await captureTab(tab.page);
  tab.scale = scale;
  return { screenshot: png, summary };
}

/** The point of the page that the model means by a coordinate of the picture. */
export function pagePoint(tab: DrivenTab, coordinate: unknown): Point | undefined {
  const pair = pairOf(coordinate);
  return pair && { x: Math.round(pair[0] / tab.scale), y: Math.round(pair[1] / tab.scale) };
}

function click(button: MouseInputEvent["button"], times = 1): Action {
  return async (tab, input, name) => {
    const point = pagePoint(tab, input.coordinate);
    if (!point) return { error: "click requires a `coordinate: [x, y]` field" };
    return usePointer(tab, async () => {
      await leaveFrames(tab, point);
      // The dashboard drops clicks on what the mouse wasn't moved to.
      tab.page.sendInputEvent({ type: "mouseMove", ...point });
      for (let clickCount = 1; clickCount <= times; clickCount++) {
        tab.page.sendInputEvent({ type: "mouseDown", ...point, button, clickCount });
        tab.page.sendInputEvent({ type: "mouseUp", ...point, button, clickCount });
      }
      tab.lastCursor = point;
      await pause(250);
      return look(tab, `${name} at (${String(input.coordinate).replace(",", ", ")})`);
    });
  };
}

async function movePointer(tab: DrivenTab, input: PlainRecord): Promise<ActionResult> {
  const point = pagePoint(tab, input.coordinate);
  if (!point) return { error: "mouse_move requires `coordinate: [x, y]`" };
  return usePointer(tab, async () => {
    tab.page.sendInputEvent({ type: "mouseMove", ...point });
    tab.lastCursor = point;
    await pause(150);
    return look(tab, `mouse_move to (${String(input.coordinate).replace(",", ", ")})`);
  });
}

async function drag(tab: DrivenTab, input: PlainRecord): Promise<ActionResult> {
  const end = pagePoint(tab, input.coordinate);
  if (!end) return { error: "left_click_drag requires `coordinate: [x, y]`" };
  const start = pagePoint(tab, input.start_coordinate) ?? tab.lastCursor;
  const steps = 10;
  return usePointer(tab, async () => {
    await leaveFrames(tab, start, end);
    tab.page.sendInputEvent({ type: "mouseDown", ...start, button: "left", clickCount: 1 });
    for (let step = 1; step <= steps; step++) {
      const x = Math.round(start.x + ((end.x - start.x) * step) / steps);
      const y = Math.round(start.y + ((end.y - start.y) * step) / steps);
      tab.page.sendInputEvent({ type: "mouseMove", x, y, button: "left", modifiers: ["leftbuttondown"] });
    }
    tab.page.sendInputEvent({ type: "mouseUp", ...end, button: "left", clickCount: 1 });
    tab.lastCursor = end;
    await pause(250);
    return look(tab, `drag to (${String(input.coordinate).replace(",", ", ")})`);
  });
}

async function scroll(tab: DrivenTab, input: PlainRecord): Promise<ActionResult> {
  const direction = String(input.scroll_direction ?? "down");
  const amount = Number(input.scroll_amount ?? 3);
  if (!Number.isFinite(amount)) return { error: "scroll requires a number as `scroll_amount`" };
  const point = pagePoint(tab, input.coordinate) ?? tab.lastCursor;
  const pixels = amount * 100;
  // The runtime counts a wheel's turn towards the top and the left as positive.
  const deltaX = { left: pixels, right: -pixels }[direction] ?? 0;
  const deltaY = { up: pixels, down: -pixels }[direction] ?? 0;
  return usePointer(tab, async () => {
    tab.page.sendInputEvent({ type: "mouseWheel", ...point, deltaX, deltaY, canScroll: true });
    await pause(200);
    return look(tab, `scroll ${direction} ${amount}`);
  });
}

async function type(tab: DrivenTab, { text }: PlainRecord): Promise<ActionResult> {
  if (!isFilledText(text)) return { error: "type requires a non-empty `text` field" };
  await guardKeyboard(tab);
  // The Enter key writes a carriage return, which a field takes as a new line.
  for (const character of text.replace(/\r?\n/g, "\r")) tab.page.sendInputEvent({ type: "char", keyCode: character });
  await pause(150);
  return look(tab, `type "${text.length > 40 ? `${text.slice(0, 40)}...` : text}"`);
}

async function pressKey(tab: DrivenTab, { text }: PlainRecord): Promise<ActionResult> {
  if (!isFilledText(text)) return { error: "key requires a `text` field" };
  const press = parseKeyPress(text);
  if (!press) return { error: "key text was empty after splitting" };
  await guardKeyboard(tab);
  const { keyCode, modifiers, character } = press;
  tab.page.sendInputEvent({ type: "keyDown", keyCode, modifiers });
  // Without it a letter writes nothing and Enter sends no form.
  if (character) tab.page.sendInputEvent({ type: "char", keyCode: character, modifiers });
  tab.page.sendInputEvent({ type: "keyUp", keyCode, modifiers });
  await pause(150);
  return look(tab, `key ${text}`);
}

async function holdKey(tab: DrivenTab, { text, duration }: PlainRecord): Promise<ActionResult> {
  const milliseconds = Math.min(Math.max(Number(duration ?? 1) * 1000 || 0, 0), 5000);
  if (!isFilledText(text)) return { error: "hold_key requires `text`" };
  await guardKeyboard(tab);
  const keyCode = keyCodeOf(text);
  tab.page.sendInputEvent({ type: "keyDown", keyCode });
  await pause(milliseconds);
  const summary = `hold ${text} ${milliseconds}ms`;
  if (tab.page.isDestroyed()) return { summary: `${summary} (tab closed before keyUp)` };
  tab.page.sendInputEvent({ type: "keyUp", keyCode });
  return { summary };
}

async function wait(tab: DrivenTab, { duration }: PlainRecord): Promise<ActionResult> {
  const seconds = Math.min(Math.max(Number(duration ?? 1) || 0, 0), 10);
  await pause(seconds * 1000, undefined, { signal: tab.signal });
  return look(tab, `wait ${seconds}s`);
}

function cursorSummary({ lastCursor, scale }: DrivenTab): string {
  return `cursor at ${Math.round(lastCursor.x * scale)}, ${Math.round(lastCursor.y * scale)}`;
}

/** The model sees the page without the assistant's panel, so the pointer works there as well: it can't press the panel's own buttons. */
function usePointer(tab: DrivenTab, work: () => Promise<ActionResult>): Promise<ActionResult> {
  guardPage(tab);
  return withoutPanel(tab.page, work);
}

async function guardKeyboard(tab: DrivenTab): Promise<void> {
  guardPage(tab);
  if (await inPage(tab.page, () => Boolean(document.activeElement?.closest("[data-ksa-panel]"))))
    throw new Error("The keyboard is in the assistant's own panel. Click the field of the page that you mean first.");
  await leaveFrames(tab);
}

/** What other sites show inside the dashboard, such as a payment provider's forms, is the user's alone. */
async function leaveFrames(tab: DrivenTab, ...points: Point[]): Promise<void> {
  const zoom = tab.page.getZoomFactor();
  const places = points.map(({ x, y }) => [x / zoom, y / zoom] as const);
  if (await inPage(tab.page, isInFrame, places)) throw new Error(IN_FRAME);
}

/** Runs in the page: whether a frame is at one of these places or, without any, has the keyboard. */
function isInFrame(places: (readonly [number, number])[]): boolean {
  function innermost(find: (root: Document | ShadowRoot) => Element | null): Element | null {
    let element = find(document);
    while (element?.shadowRoot) {
      const inner = find(element.shadowRoot);
      if (!inner || inner === element) break;
      element = inner;
    }
    return element;
  }
  const used = places.length
    ? places.map(([x, y]) => innermost((root) => root.elementFromPoint(x, y)))
    : [innermost((root) => root.activeElement)];
  return used.some((element) => element?.matches("iframe, embed, object"));
}

export function guardPage({ page }: DrivenTab): void {
  if (page.isDestroyed()) throw new Error("The tab was closed.");
  if (!isAppAddress(page.getURL())) throw new Error("The tab doesn't show the dashboard any more.");
}

function pairOf(value: unknown): [number, number] | undefined {
  if (!Array.isArray(value) || value.length !== 2) return undefined;
  const [x, y]: unknown[] = value;
  return typeof x === "number" && typeof y === "number" && Number.isFinite(x) && Number.isFinite(y)
    ? [x, y]
    : undefined;
}
