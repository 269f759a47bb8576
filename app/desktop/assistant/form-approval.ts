// No form is sent without the user's approval, whether the model submits it, presses its button or presses Enter in it.
// The same holds for a button that confirms something, which the pages mark with `data-confirms`. Anything else that the
// model uses may change something too: see held-changes.ts.
import { withoutPanel } from "./capture";
import { pagePoint, type DrivenTab } from "./computer";
import { inPage } from "./in-page";
import { parseKeyPress } from "./keyboard";
import { isFilledText } from "../../../src/assistant/protocol/outside-value";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";

export const SENDS_A_FORM = "This sends a form or confirms an action.";

/** What a tool call uses in the page. */
export interface Use {
  /** The call's input for the approval card, with the words of the control. */
  input: PlainRecord;
  sendsForm: boolean;
}

type Place = { at: [number, number] } | { selector: string } | { writes: string };

/** Nothing when the call only looks. */
export async function useOf(tab: DrivenTab, name: string, input: PlainRecord): Promise<Use | undefined> {
  if (name === "page_submit") return { input, sendsForm: true };
  const place = placeOf(tab, name, input);
  if (!place) return undefined;
  const find = () => inPage(tab.page, findControl, place);
  const control = await ("at" in place ? withoutPanel(tab.page, find) : find());
  return {
    input: control?.label ? { ...input, _hit_label: control.label } : input,
    sendsForm: control?.sendsForm ?? false,
  };
}

function placeOf(tab: DrivenTab, name: string, { action, coordinate, selector, text }: PlainRecord): Place | undefined {
  if ((name === "page_click" || name === "page_fill") && isFilledText(selector)) return { selector };
  if (name !== "computer") return undefined;
  if (action === "type" && isFilledText(text)) return { writes: text };
  if ((action === "key" || action === "hold_key") && isFilledText(text))
    return { writes: parseKeyPress(text.split("+").at(-1) ?? "")?.character ?? "" };
  const point = /^(left|double|triple)_click/.test(String(action)) ? pagePoint(tab, coordinate) : undefined;
  if (!point) return undefined;
  const zoom = tab.page.getZoomFactor();
  return { at: [point.x / zoom, point.y / zoom] };
}

/** Runs in the page. */
function findControl(place: Place): { label: string; sendsForm: boolean } | null {
  const sends = (element: unknown): element is HTMLButtonElement | HTMLInputElement =>
    (element instanceof HTMLButtonElement || element instanceof HTMLInputElement) &&
    ((element.type === "submit" && element.form !== null) || element.hasAttribute("data-confirms"));
  const isPage = (element: Element) => !element.closest("[data-ksa-panel], [inert]") && element.checkVisibility();

  function describe(control: Element | null | undefined) {
    if (!(control instanceof HTMLElement)) return null;
    const words = [
      control.ariaLabel,
      control.innerText,
      control instanceof HTMLInputElement ? control.labels?.[0]?.innerText : "",
      control instanceof HTMLInputElement && sends(control) ? control.value : "",
    ];
    return { label: (words.find((text) => text?.trim()) ?? "").trim().slice(0, 80), sendsForm: sends(control) };
  }

  let used: Element | null | undefined;
  if ("at" in place) used = document.elementsFromPoint(...place.at).find(isPage);
  else if ("selector" in place) used = [...document.querySelectorAll(place.selector)].find(isPage);
  else {
    const focused = document.activeElement;
    if (focused instanceof HTMLInputElement && focused.form && /[\r\n]/.test(place.writes))
      return describe([...focused.form.elements].find(sends));
    if (/[\r\n ]/.test(place.writes)) used = focused;
  }
  const control = used?.closest("button, input, label, a, [role=option]");
  return describe(control instanceof HTMLLabelElement ? control.control : control);
}
