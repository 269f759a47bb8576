// No form is sent without the user's approval, whether the model submits it, presses its button or presses Enter in it.
// The same holds for a button that confirms something, which the pages mark with `data-confirms`.
// The server asks for approval of anything else that it knows to matter.
import { pagePoint, type DrivenTab } from "./computer";
import { inPage } from "./in-page";
import { parseKeyPress } from "./keyboard";
import { isFilledText } from "../../../src/assistant/protocol/outside-value";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";

export const SENDS_A_FORM = "This sends a form or confirms an action.";

type Touch = { at: [number, number] } | { selector: string } | { writes: string };

/** When a tool call would send a form or confirm: its input for the approval card, with the words of the button. */
export async function formSending(tab: DrivenTab, name: string, input: PlainRecord): Promise<PlainRecord | undefined> {
  if (name === "page_submit") return input;
  const touch = touchOf(tab, name, input);
  const label = touch ? await inPage(tab.page, submitLabel, touch) : null;
  if (label === null) return undefined;
  return label === "" ? input : { ...input, _hit_label: label };
}

function touchOf(tab: DrivenTab, name: string, { action, coordinate, selector, text }: PlainRecord): Touch | undefined {
  if (name === "page_click" && isFilledText(selector)) return { selector };
  if (name !== "computer") return undefined;
  if (action === "type" && isFilledText(text)) return { writes: text };
  if ((action === "key" || action === "hold_key") && isFilledText(text))
    return { writes: parseKeyPress(text.split("+").at(-1) ?? "")?.character ?? "" };
  const point = /^(left|double|triple)_click/.test(String(action)) ? pagePoint(tab, coordinate) : undefined;
  if (!point) return undefined;
  const zoom = tab.page.getZoomFactor();
  return { at: [point.x / zoom, point.y / zoom] };
}

/** Runs in the page. Null when nothing would be sent. */
function submitLabel(touch: Touch): string | null {
  const sends = (element: unknown): element is HTMLButtonElement | HTMLInputElement =>
    (element instanceof HTMLButtonElement || element instanceof HTMLInputElement) &&
    ((element.type === "submit" && element.form !== null) || element.hasAttribute("data-confirms"));
  const labelOf = (button?: HTMLButtonElement | HTMLInputElement) =>
    (button?.ariaLabel || button?.innerText || button?.value || "").trim().slice(0, 80);
  const isPage = (element: Element) => !element.closest("[data-ksa-panel], [inert]") && element.checkVisibility();

  let touched: Element | null | undefined;
  if ("at" in touch) touched = document.elementsFromPoint(...touch.at).find(isPage);
  else if ("selector" in touch) touched = [...document.querySelectorAll(touch.selector)].find(isPage);
  else {
    const focused = document.activeElement;
    if (focused instanceof HTMLInputElement && focused.form && /[\r\n]/.test(touch.writes))
      return labelOf([...focused.form.elements].find(sends));
    if (/[\r\n ]/.test(touch.writes)) touched = focused;
  }
  const button = touched?.closest("button, input");
  return sends(button) ? labelOf(button) : null;
}
