// No form is sent without the user's approval, whether the model submits it, presses its button or presses Enter in it.
// The same holds for a button that confirms something, which the pages mark with `data-confirms`. Anything else that the
// model uses may change something too: see held-changes.ts.
import { withoutPanel } from "./capture";
import { pagePoint, type DrivenTab } from "./computer";
import { inPage } from "./in-page";
import { parseKeyPress } from "./keyboard";
import { isFilledText } from "../../../src/assistant/protocol/outside-value";
import type { ToolCall } from "../../../src/assistant/protocol/run-loop";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";

export const SENDS_A_FORM = "This sends a form or confirms an action.";

/** What a tool call uses in the page. */
export interface Use {
  /** The call's input for the approval card, with the words of the control and what the form holds. */
  input: PlainRecord;
  sendsForm: boolean;
}

declare global {
  interface Window {
    /** All that the fields have held, as each call found them. */
    __ksHeld?: WeakMap<Element, Set<unknown>>;
    /** What had the focus when the user was asked. */
    __ksFocused?: Element | null;
  }
}

type Place =
  | { at: [number, number]; isDragged: boolean }
  | { selector: string }
  | { writes: string }
  | { submits: string | null };

interface Control {
  label: string;
  sendsForm: boolean;
  fields: Record<string, string | boolean>;
  /** What the dialog around it says, or which record its menu belongs to. */
  about?: string;
}

/** Nothing when the call only looks. Once the user has answered, it is found again. */
export async function useOf(
  tab: DrivenTab,
  { toolName: name, input }: ToolCall,
  isAnswered: boolean,
): Promise<Use | undefined> {
  const place = placeOf(tab, name, input);
  if (!place) return undefined;
  const find = () => inPage(tab.page, findControl, place, isAnswered);
  const control = await ("at" in place ? withoutPanel(tab.page, find) : find());
  const sendsForm = name === "page_submit" || (control?.sendsForm ?? false);
  return {
    input: {
      ...input,
      ...(control?.label && { _hit_label: control.label }),
      ...(control?.about && { _about: control.about }),
      ...(sendsForm && control && { _fields: control.fields }),
    },
    sendsForm,
  };
}

function placeOf(tab: DrivenTab, name: string, { action, selector, text, ...input }: PlainRecord): Place | undefined {
  if (name === "page_submit") return { submits: isFilledText(selector) ? selector : null };
  if ((name === "page_click" || name === "page_fill") && isFilledText(selector)) return { selector };
  if (name !== "computer") return undefined;
  if (action === "type" && isFilledText(text)) return { writes: text };
  if ((action === "key" || action === "hold_key") && isFilledText(text))
    return { writes: parseKeyPress(text.split("+").at(-1) ?? "")?.character ?? "" };
  const isDragged = action === "left_click_drag";
  if (!isDragged && !/^(left|middle|double|triple)_click$/.test(String(action))) return undefined;
  const point = isDragged
    ? (pagePoint(tab, input.start_coordinate) ?? tab.lastCursor)
    : pagePoint(tab, input.coordinate);
  if (!point) return undefined;
  const zoom = tab.page.getZoomFactor();
  return { at: [point.x / zoom, point.y / zoom], isDragged };
}

/** Runs in the page. */
function findControl(place: Place, isAnswered: boolean): Control | null {
  const sends = (element: unknown): element is HTMLButtonElement | HTMLInputElement =>
    (element instanceof HTMLButtonElement || element instanceof HTMLInputElement) &&
    ((element.type === "submit" && element.form !== null) || element.hasAttribute("data-confirms"));
  const isPage = (element: Element) => !element.closest("[data-ksa-panel], [inert]");
  const isSeen = (element: Element) => isPage(element) && element.checkVisibility();
  const fields =
    "input:not([type=hidden], [type=submit], [type=button]), textarea, select, [role=textbox], [role=switch], [role=combobox], [aria-pressed]:not([role=toolbar] *)";
  const held = (window.__ksHeld ??= new WeakMap<Element, Set<unknown>>());
  for (const field of document.querySelectorAll<HTMLElement>(fields))
    held.set(field, (held.get(field) ?? new Set()).add(valueOf(field)));
  const hasChanged = (field: Element) => (held.get(field)?.size ?? 0) > 1;

  function valueOf(field: HTMLElement): string | boolean | undefined {
    if (field.matches("[type=password], [autocomplete^=cc-], [autocomplete=one-time-code]")) return "•••";
    if (field instanceof HTMLSelectElement) return [...field.selectedOptions].map(({ text }) => text).join(", ");
    if (field.matches("[type=radio], [aria-pressed]"))
      return field.matches(":checked, [aria-pressed=true]") || undefined;
    if (field.matches("[type=checkbox]")) return field.matches(":checked");
    if (field.matches("[role=switch]")) return field.ariaChecked === "true";
    const isInput = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
    // A folded one has no inner text.
    const words = () => (field.isContentEditable ? textIn(field) : field.innerText || field.textContent);
    const text = isInput ? withUnit(field) : words().trim();
    // Of a field that takes several values, most stand beside it.
    return [field.dataset.values, text].filter(Boolean).join(", ");
  }

  /** What a text editor holds, with the addresses of its links, pictures and players. */
  function textIn(node: Node): string {
    if (!(node instanceof HTMLElement)) return node.textContent ?? "";
    if (node.matches("br")) return "\n";
    const text = [...node.childNodes].map(textIn).join("");
    // A picture that was pasted is its own address.
    const address = (node.getAttribute("href") ?? node.getAttribute("src"))?.replace(/^(data:[^;,]*).*/s, "$1");
    if (address) return [text, `(${address})`].filter(Boolean).join(" ");
    return getComputedStyle(node).display.startsWith("inline") ? text : `${text}\n`;
  }

  /** An amount's currency stands beside it in its box. */
  function withUnit(field: HTMLInputElement | HTMLTextAreaElement): string {
    const box = field.value && field.parentElement?.matches("[role=presentation]") ? field.parentElement : undefined;
    const parts = Array.from(box?.children ?? [field], (part) => (part === field ? field.value : part.textContent));
    return parts.filter(Boolean).join(" ");
  }

  function nameOf(field: HTMLElement): string {
    const labels = [
      field.closest("label"),
      document.querySelector(`label[for="${CSS.escape(field.id)}"]`),
      document.getElementById(field.getAttribute("aria-labelledby")?.split(" ")[0] ?? ""),
    ];
    // A label can hold its field, whose own words are no part of the name. Around a switch it holds nothing else.
    const words = labels.map((label) =>
      [...(label?.childNodes ?? [])]
        .filter((node) => !node.contains(field))
        .map((node) => node.textContent)
        .join(" "),
    );
    const names = [field.ariaLabel, ...words, field.getAttribute("placeholder"), field.getAttribute("name")];
    return (names.find((name) => name?.trim()) ?? "…").trim().slice(0, 80);
  }

  /** Of one that was chosen among several, such as "Fixed amount" beside "Percentage": what it answers, and its words. */
  function choiceOf(field: HTMLElement): [string, string | boolean] | undefined {
    if (!field.matches("[aria-pressed=true], [type=radio]:checked")) return undefined;
    const words = field.matches("[type=radio]") ? nameOf(field) : field.ariaLabel || field.innerText;
    const group = field.closest<HTMLElement>("[role=group], [role=radiogroup], fieldset");
    return group ? [nameOf(group), words] : [words, true];
  }

  /** What is filled in or emptied around a button, what has changed first, also in folded parts and other tabs. */
  function fieldsAround(control: Element): Control["fields"] {
    const around = control.closest("form, [role=form], [role=dialog], [role=alertdialog]");
    const filled: Control["fields"] = {};
    const inOrder = [...(around?.querySelectorAll<HTMLElement>(fields) ?? [])];
    for (const field of inOrder.sort((one, other) => Number(hasChanged(other)) - Number(hasChanged(one)))) {
      const [key, value] = choiceOf(field) ?? [nameOf(field), valueOf(field)];
      if (value === undefined || (value === "" && !hasChanged(field)) || !isPage(field)) continue;
      // Folded parts are full of boxes that nobody has touched.
      const isUntouchedBox = value === false && field instanceof HTMLInputElement && !field.defaultChecked;
      if (isUntouchedBox && !field.checkVisibility()) continue;
      filled[key in filled ? `${key} (${Object.keys(filled).length + 1})` : key] = value === "" ? "—" : value;
    }
    return filled;
  }

  const partsOfName = (element: Element | null) =>
    (element?.getAttribute("aria-labelledby")?.split(" ") ?? []).map((id) => document.getElementById(id));

  /** Which of several records the control belongs to, or else what its dialog says. The fields are told apart. */
  function surroundingsOf(control: Element): string | undefined {
    if (control.closest("[role=menu]")) {
      const opener = document.querySelector<HTMLElement>("[aria-haspopup=menu][aria-expanded=true]");
      const parts = partsOfName(opener).filter((part) => part !== opener);
      const name = (parts.length ? parts : [opener]).map((part) => part?.ariaLabel ?? part?.innerText).join(" ");
      return name.replaceAll(/\s+/g, " ");
    }
    // A list of choices stands apart from its field.
    const list = control.closest("[role=listbox]");
    const field =
      list && document.querySelector<HTMLElement>(`[role=combobox][aria-controls="${CSS.escape(list.id)}"]`);
    if (field) {
      const parts = [field.closest("[role=group]")?.ariaLabel, nameOf(field), surroundingsOf(field)];
      return parts.filter(Boolean).join(" ");
    }
    const kinds = "li, tr, article, [role=dialog], [role=alertdialog]";
    let around = control.closest(kinds);
    while (around && !wordsOf(around, control)) around = around.parentElement?.closest(kinds) ?? null;
    // A page's last step can sum up what it sends, and its title what its own buttons are about.
    around ??= control.closest("form:has(dl), header");
    return around ? wordsOf(around, control) : undefined;
  }

  function wordsOf(around: Element, control: Element): string {
    const words: string[] = [];
    const texts = document.createTreeWalker(around, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode.textContent?.trim();
      const place = texts.currentNode.parentElement;
      if (!text || !place?.checkVisibility() || place.closest("nav")) continue;
      const other = place.closest("button, label, select, textarea, [data-field-name]");
      // A record can begin with its name as a button that opens it.
      if (!other || (!words.length && other !== control)) words.push(place.closest("dt") ? `${text}:` : text);
    }
    return words.join(" ").slice(0, 500);
  }

  function describe(control: Element | null | undefined) {
    if (!(control instanceof HTMLElement)) return null;
    const words = [
      control.ariaLabel,
      control.innerText,
      ...(control instanceof HTMLInputElement ? [...(control.labels ?? [])].map((label) => label.innerText) : []),
      control instanceof HTMLInputElement && sends(control) ? control.value : "",
    ];
    const sendsForm = sends(control);
    return {
      label: (words.find((text) => text?.trim()) ?? "").trim().slice(0, 80),
      sendsForm,
      fields: sendsForm ? fieldsAround(control) : {},
      about: surroundingsOf(control),
    };
  }

  const describeForm = (form: Element) => ({
    label: "",
    sendsForm: true,
    fields: fieldsAround(form),
    about: surroundingsOf(form),
  });

  if ("writes" in place || ("submits" in place && place.submits === null)) {
    const focused = document.activeElement;
    if (!isAnswered) window.__ksFocused = focused;
    // The button that was pressed to answer has taken it. Whoever is writing keeps it.
    else if (focused?.matches("body, [data-ksa-panel] :not(:read-write)") && window.__ksFocused instanceof HTMLElement)
      window.__ksFocused.focus({ preventScroll: true });
  }
  if ("submits" in place) {
    const inUse = place.submits === null && document.activeElement?.closest("form");
    const form = inUse || [...document.querySelectorAll(place.submits ?? "form")].find(isSeen)?.closest("form");
    return form ? describeForm(form) : null;
  }
  let used: Element | null | undefined;
  /** By the mouse or the arrow keys, and not pressed. */
  let isMoved = "at" in place && place.isDragged;
  if ("at" in place) used = document.elementsFromPoint(...place.at).find(isSeen);
  else if ("selector" in place) used = [...document.querySelectorAll(place.selector)].find(isSeen);
  else {
    const focused = document.activeElement;
    if (focused instanceof HTMLInputElement && focused.form && /[\r\n]/.test(place.writes)) {
      const buttons = [...focused.form.elements].filter(sends);
      // The button that saves may come with the first letter.
      if (!buttons.length && place.writes.trim()) return describeForm(focused.form);
      return describe(buttons.find(({ type }) => type === "submit") ?? buttons[0]);
    }
    // Which field it is and what it then holds is known once that is written.
    if (focused?.matches(":read-write"))
      return { label: "", sendsForm: false, fields: {}, about: surroundingsOf(focused) };
    // In a list of choices, the keys use the one that is marked.
    used = document.getElementById(focused?.getAttribute("aria-activedescendant") ?? "") ?? focused;
    isMoved = !/[\r\n ]/.test(place.writes);
  }
  const control = used?.closest("button, input, label, a, [role=option]");
  const found = describe(control instanceof HTMLLabelElement ? control.control : control);
  // A drag that ends where it began is a click.
  if (!found || !isMoved || ("at" in place && found.sendsForm)) return found;
  const about = [found.label, found.about].filter(Boolean).join(" ");
  return { label: "", sendsForm: false, fields: {}, about };
}
