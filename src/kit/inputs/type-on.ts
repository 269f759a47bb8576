/** Lets the user type on behind what a button has put into a text, also after a menu has given the focus back to its own. */
export function typeOn(field: HTMLInputElement | HTMLTextAreaElement | null, caret?: number): void {
  requestAnimationFrame(() => {
    field?.focus();
    const behind = caret ?? field?.value.length ?? 0;
    field?.setSelectionRange(behind, behind);
  });
}
