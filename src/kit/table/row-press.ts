import type { KeyboardEvent, MouseEvent } from "react";

const CONTROLS =
  "a, button, input, select, textarea, label, summary, [role=button], [role=menuitem], [contenteditable]";

/** Whether a press was meant for a control inside the row, or for something that the row opened elsewhere. */
function isForControl(row: Element, target: EventTarget): boolean {
  if (!(target instanceof Element) || !row.contains(target)) return true;
  const control = target.closest(CONTROLS);
  return control !== null && control !== row && row.contains(control);
}

/** Makes a row pressable by pointer and keyboard, without taking presses from the controls in it. */
export function pressable(onPress: ((target: EventTarget) => void) | undefined) {
  if (!onPress) return {};
  return {
    tabIndex: 0,
    onClick: (event: MouseEvent) => {
      // The second half of a double click was meant for the menu that has closed over the row, or for the row's first press.
      if (event.detail < 2 && !isForControl(event.currentTarget, event.target)) onPress(event.target);
    },
    onKeyDown: (event: KeyboardEvent) => {
      if (event.target !== event.currentTarget || (event.key !== "Enter" && event.key !== " ")) return;
      event.preventDefault();
      onPress(event.target);
    },
  };
}
