// What a call writes into the page's fields, however it gets there: an address can be typed in pieces, or pasted.
import type { WrittenText } from "../driven-pages";
import type { ToolCall } from "../../../src/assistant/protocol/run-loop";

declare global {
  interface Window {
    __ksWritten?: () => WrittenText[];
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
  const now = new Map<HTMLElement, string>();

  function onInput(event: Event): void {
    const [field] = event.composedPath();
    if (!(field instanceof HTMLElement) || !field.matches(fields) || field.closest("[data-ksa-panel]")) return;
    now.set(field, textOf(field));
  }
  addEventListener("input", onInput, true);
  window.__ksWritten = () => {
    removeEventListener("input", onInput, true);
    delete window.__ksWritten;
    return [...now].map(([field, text]) => ({ before: before.get(field) ?? "", now: text }));
  };
}

export const writtenTexts = (): WrittenText[] => window.__ksWritten?.() ?? [];
