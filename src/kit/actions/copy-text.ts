import { getI18n } from "react-i18next";
import { showToast } from "../popups/toast";

/** Puts a text on the clipboard; fails when the browser doesn't allow it. */
export async function writeClipboard(text: string): Promise<void> {
  if (navigator.clipboard) await navigator.clipboard.writeText(text);
  else if (!copyBySelection(text)) throw new Error("This page has no clipboard.");
}

/** A text that is still being fetched: some browsers take a copy only within the press that asks for it. */
export async function copyFetched(fetched: Promise<string>): Promise<void> {
  const promised = fetched.then((text) => new Blob([text], { type: "text/plain" }));
  try {
    await navigator.clipboard.write([new ClipboardItem({ "text/plain": promised })]);
  } catch {
    await writeClipboard(await fetched);
  }
}

/** The same, with a toast for the outcome. Without words for a failure it says why the browser refused. */
export const copyAndTell = (text: string | null | undefined, copied: string, failed?: string): Promise<void> =>
  (text ? writeClipboard(text) : Promise.reject()).then(
    () => void showToast(copied),
    (failure) => (failed ? void showToast(failed, "error") : toastCopyFailure(failure)),
  );

export function toastCopyFailure(failure: unknown): void {
  const isRefused = failure instanceof DOMException && failure.name === "NotAllowedError";
  showToast(getI18n().t(isRefused ? "common:clipboardPermissionError" : "common:clipboardCopyFailed"), "error");
}

/** Pages that aren't served securely have no clipboard. */
function copyBySelection(text: string): boolean {
  const focused = document.activeElement;
  const area = Object.assign(document.createElement("textarea"), { value: text, readOnly: true });
  area.style.cssText = "position: fixed; opacity: 0";
  // Everything outside an open dialog is inert, and can't be selected.
  (focused?.closest("[role=dialog]") ?? document.body).append(area);
  try {
    area.select();
    return document.execCommand("copy");
  } catch {
    return false;
  } finally {
    area.remove();
    if (focused instanceof HTMLElement) focused.focus();
  }
}
