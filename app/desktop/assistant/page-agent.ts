// The page agent works inside a tab for the page tools. Its functions run there: see `inPage`.
import type { WebContents } from "electron";
import { inPage } from "./in-page";
import { failureMessage } from "../../../src/assistant/protocol/outside-value";

export type PageCommand =
  | { do: "read" }
  | { do: "click"; selector: string }
  | { do: "fill"; selector: string; value: string }
  | { do: "submit"; selector: string | null };

type PageAnswer = { summary: string } | { error: string };

/**
 * The helpers are nested because only this function's own text reaches the page. What they throw
 * is caught at the end and returned as `error`, so a command that can't be carried out is an
 * ordinary answer for the caller and not a rejected promise.
 */
export function commandPageAgent(command: PageCommand): PageAnswer {
  // Tells the page that the assistant works in it.
  if (!Reflect.has(window, "__ksAgent")) Reflect.set(window, "__ksAgent", {});

  // Shared by `read` and `find`, so that a command can't land on an element which the listing
  // leaves out for being hidden, inert or part of the panel.
  const isReachable = (element: Element) => !element.closest("[data-ksa-panel], [inert]") && element.checkVisibility();
  const isField = (element: Element) =>
    element instanceof HTMLInputElement ||
    element instanceof HTMLTextAreaElement ||
    element instanceof HTMLSelectElement;

  /** A row's menu is named after its row, a group by its heading. */
  function nameByOthers(element: Element): string {
    const parts = (element.getAttribute("aria-labelledby")?.split(" ") ?? []).map((id) => document.getElementById(id));
    return parts.map((part) => part?.ariaLabel ?? part?.innerText).join(" ") || element.ariaLabel || "";
  }

  function describe(element: HTMLElement): string {
    const labels = isField(element) || element instanceof HTMLButtonElement ? [...(element.labels ?? [])] : [];
    // The first name that isn't blank wins, so a placeholder counts only when nothing better is
    // there. A select's inner text would be all its options, which is why fields skip that entry.
    const names = [
      nameByOthers(element),
      // A switch has two, and the one around it is empty.
      labels.map((label) => label.innerText).join(" "),
      isField(element) ? "" : element.innerText,
      element.getAttribute("placeholder"),
    ];
    // "Monthly" alone says little, so a radio button in a group labelled "Plan" reads `input
    // "Plan: Monthly"`.
    const isOneOfSeveral = element.matches("[aria-pressed], [type=radio]");
    const group = isOneOfSeveral && element.closest("[role=group], [role=radiogroup], fieldset");
    const name = [group && nameByOthers(group), names.find((text) => text?.trim())].filter(Boolean).join(": ");
    return `${element.role ?? element.localName} "${name.trim().replaceAll(/\s+/g, " ").slice(0, 80)}"`;
  }

  function stateOf(element: HTMLElement): string {
    if (element.matches(":disabled")) return " (disabled)";
    if (element.matches("[type=checkbox], [type=radio]")) return element.matches(":checked") ? " (on)" : " (off)";
    if (element.ariaPressed) return element.ariaPressed === "true" ? " (on)" : " (off)";
    // Has to stay ahead of the lines that read the value: a password, card number or one-time code
    // is reported as "(secret)" and its content stays out of the listing.
    if (element.matches("[type=password], [autocomplete^=cc-], [autocomplete=one-time-code]")) return " (secret)";
    if (!isField(element) && element.role !== "combobox") return "";
    const value = isField(element) ? element.value : element.innerText.replaceAll(/\s+/g, " ");
    const whole = [element.dataset.values, value].filter(Boolean).join(", ");
    // Whoever corrects a text fills in all of it.
    const rest = whole.length - 5000;
    // A value of 5,200 characters shows its first 5,000 and then names the 200 that are left.
    return ` = "${whole.slice(0, 5000)}"${rest > 0 ? ` (and ${rest} more letters, which page_fill would delete)` : ""}`;
  }

  // Climbs until it meets an element with an id of its own or the body, which gives paths such as
  // `#list>:nth-child(2)>:nth-child(1)`. Such a path holds only while the elements keep their
  // places, so it may be out of date once the page has changed.
  function selectorOf(element: Element): string {
    const parent = element.parentElement;
    // Where an id is used twice, only the first element with it passes this check. The others are
    // named by their position.
    if (element.id && document.getElementById(element.id) === element) return `#${CSS.escape(element.id)}`;
    if (!parent || element === document.body) return element.localName;
    return `${selectorOf(parent)}>:nth-child(${[...parent.children].indexOf(element) + 1})`;
  }

  function read(): string {
    const text = document.body.innerText;
    const kinds = "a[href], button, input, select, textarea, [tabindex], [role=option]";
    const controls = [...document.querySelectorAll<HTMLElement>(kinds)]
      .filter(isReachable)
      .map((element) => `${describe(element)}${stateOf(element)}: ${selectorOf(element)}`);
    // The caps keep the answer to a bounded number of entries. The controls stand in document
    // order, so those past the 600th are the ones left out, and the line added below says so.
    const shown = [document.title, location.pathname, text.slice(0, 20_000), ...controls.slice(0, 600)];
    if (text.length > 20_000 || controls.length > 600)
      shown.push("The page holds more than this. Scroll, and take a screenshot.");
    return shown.join("\n");
  }

  function find(selector: string): HTMLElement {
    // Takes the first match that can be reached, so a hidden copy earlier in the page doesn't get
    // in the way.
    const element = [...document.querySelectorAll(selector)].find(isReachable);
    if (!(element instanceof HTMLElement)) throw new Error(`Nothing on the page matches ${selector}.`);
    if (element.matches(":disabled")) throw new Error(`${describe(element)} is disabled.`);
    return element;
  }

  function highlight(element: HTMLElement): void {
    // The style is added once per page. Its `data-ksa` mark is what `removeTraces` later finds it
    // by.
    if (!document.querySelector("style[data-ksa]")) {
      const style = document.head.appendChild(document.createElement("style"));
      style.dataset.ksa = "";
      style.textContent =
        ".__ksa-highlight { outline: 2px solid #6d5efc !important; outline-offset: 2px }" +
        ".__ksa-highlight-success { outline-color: #12a150 !important }";
    }
    for (const earlier of document.querySelectorAll(".__ksa-highlight"))
      earlier.classList.remove("__ksa-highlight", "__ksa-highlight-success");
    element.classList.add("__ksa-highlight");
    element.scrollIntoView({ block: "nearest" });
  }

  function fill(field: HTMLElement, given: string): void {
    if (!isField(field) || field.matches("[readonly], [type=checkbox], [type=radio], [type=file]"))
      throw new Error(`${describe(field)} takes no text.`);
    // A select accepts an option's value or its visible text, and the value is what gets set. An
    // empty value is a valid choice, so only undefined means that no option matched.
    const value =
      field instanceof HTMLSelectElement
        ? [...field.options].find((option) => option.value === given || option.text === given)?.value
        : given;
    if (value === undefined) throw new Error(`${describe(field)} has no such option.`);
    field.focus();
    // The page's framework watches the element's own property, and would take the change for one of its own.
    Reflect.set(Object.getPrototypeOf(field), "value", value, field);
    // Setting a value from a script fires no events, so the page would not notice the new text
    // without these two.
    for (const type of ["input", "change"]) field.dispatchEvent(new Event(type, { bubbles: true }));
    field.classList.add("__ksa-highlight-success");
  }

  function submit(selector: string | null): string {
    const inUse = document.activeElement?.closest("form");
    // Without a selector the form that holds the focus goes first, such as the one just filled in,
    // and otherwise the first reachable form. With a selector, any element inside the form will
    // do.
    const form = (selector === null && inUse && isReachable(inUse) ? inUse : find(selector ?? "form")).closest("form");
    if (!form) throw new Error(`${selector} is not in a form.`);
    if (!form.noValidate && !form.reportValidity()) throw new Error("The form has a field that is not valid yet.");
    // Unlike `submit()`, this fires the submit event, so the page's own handler runs.
    form.requestSubmit();
    return "submit the form";
  }

  try {
    if (command.do === "read") return { summary: read() };
    if (command.do === "submit") return { summary: submit(command.selector) };
    const element = find(command.selector);
    // Put together before the command runs, because a click may rename the element or remove it.
    const summary = `${command.do} ${describe(element)}`;
    highlight(element);
    if (command.do === "fill") fill(element, command.value);
    else {
      // As under the mouse: what is typed next goes into it.
      if (isField(element) || element.isContentEditable) element.focus({ preventScroll: true });
      element.click();
    }
    return { summary };
  } catch (failure) {
    return { error: failure instanceof Error ? failure.message : String(failure) };
  }
}

/** Takes away whatever a run left in its tab. Never fails. */
export async function cleanupTabAgent(page: WebContents): Promise<void> {
  if (page.isDestroyed()) return;
  await inPage(page, removeTraces).catch((failure) =>
    console.warn("[agent] cleanupTabAgent failed:", failureMessage(failure)),
  );
}

async function removeTraces(): Promise<void> {
  try {
    // `commandPageAgent` sets a plain empty object, which has no `cleanup`, so both steps are
    // optional. If a cleanup throws, the traces below are still removed.
    await Reflect.get(window, "__ksAgent")?.cleanup?.();
  } catch (failure) {
    const message = failure instanceof Error ? failure.message : failure;
    console.warn("[tab-agent] cleanup() threw, falling back to DOM strip:", message);
  }
  for (const added of document.querySelectorAll("[data-ksa]")) added.remove();
  for (const marked of document.querySelectorAll(".__ksa-highlight, .__ksa-highlight-success"))
    marked.classList.remove("__ksa-highlight", "__ksa-highlight-success");
  Reflect.deleteProperty(window, "__ksAgent");
  // Does the same as `endHolds`, written out because this function travels as text and can't call
  // an import.
  for (const hold of window.__ksHolds?.values() ?? []) hold.end();
}
