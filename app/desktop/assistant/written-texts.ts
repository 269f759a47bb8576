// What a call writes into the page's fields, however it gets there: an address can be typed in pieces, or pasted.
import type { WrittenText } from "../driven-pages";
import type { ToolCall } from "../../../src/assistant/protocol/run-loop";

interface FieldText extends WrittenText {
  /** The name of a field outside any form, which may save its text by itself once it is left. */
  savesAs?: string;
}

declare global {
  interface Window {
    __ksWritten?: () => FieldText[];
  }
}

export const writesText = ({ toolName, input }: ToolCall): boolean =>
  toolName === "page_fill" || (toolName === "computer" && /type|key|middle/.test(String(input.action)));

// These run in the page.

export function watchFields(): void {
  const fields = "input:not([type=password]), textarea, [contenteditable]";
  const textOf = (field: HTMLElement): string =>
    field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement ? field.value : field.innerText;
  const before = new Map([...document.querySelectorAll<HTMLElement>(fields)].map((field) => [field, textOf(field)]));
  const now = new Map<HTMLElement, FieldText>();

  function nameOf(field: HTMLElement): string {
    const label = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement ? field.labels?.[0] : null;
    const names = [field.ariaLabel, label?.innerText, field.getAttribute("placeholder")];
    const group = field.closest("[role=group], fieldset")?.ariaLabel;
    return [group, names.find((name) => name?.trim()) ?? "…"].filter(Boolean).join(": ");
  }

  function onInput(event: Event): void {
    const [field] = event.composedPath();
    if (!(field instanceof HTMLElement) || !field.matches(fields) || field.closest("[data-ksa-panel]")) return;
    // A list of choices would close. A date's field only has a calendar beside it.
    const staysOpen = field.matches("form *, [role=combobox]:not([aria-haspopup=dialog]), :not(:read-write)");
    now.set(field, {
      before: before.get(field) ?? "",
      now: textOf(field),
      ...(!staysOpen && { savesAs: nameOf(field) }),
    });
  }
  addEventListener("input", onInput, true);
  window.__ksWritten = () => {
    removeEventListener("input", onInput, true);
    delete window.__ksWritten;
    return [...now.values()];
  };
}

export const writtenTexts = (): FieldText[] => window.__ksWritten?.() ?? [];

export function leaveField(): void {
  const field = document.activeElement;
  if (!(field instanceof HTMLElement) || field.closest("[data-ksa-panel]")) return;
  let isTold = false;
  field.addEventListener("focusout", () => (isTold = true), { once: true });
  field.blur();
  // The browser tells no page in the background.
  if (!isTold) field.dispatchEvent(new FocusEvent("focusout", { bubbles: true }));
}
