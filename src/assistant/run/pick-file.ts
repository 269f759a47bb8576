/**
 * Turns the browser's file dialog into a promise by clicking a hidden input, which stays in the
 * page until a choice, a cancel or an abort settles it; the latter two reject with this message.
 */
export const PICK_CANCELLED = "User cancelled the file picker.";

/** Opens the browser's file picker, which it allows only during a click or a key press. */
export function pickFile(accept: string, signal: AbortSignal): Promise<File> {
  return new Promise((resolve, reject) => {
    // Thrown inside the executor, this rejects the promise before an input is made.
    signal.throwIfAborted();
    const input = Object.assign(document.createElement("input"), { type: "file", accept, tabIndex: -1 });
    input.style.cssText = "position:fixed;left:-9999px;opacity:0";
    function settle({ type }: Event) {
      // Cancel and abort events arrive here too and give no file, as does a change that leaves the
      // list empty.
      const file = type === "change" && input.files?.[0];
      if (file) resolve(file);
      else reject(new Error(PICK_CANCELLED));
      signal.removeEventListener("abort", settle);
      setTimeout(() => input.remove());
    }
    input.addEventListener("change", settle);
    input.addEventListener("cancel", settle);
    signal.addEventListener("abort", settle);
    document.body.append(input);
    input.click();
  });
}
