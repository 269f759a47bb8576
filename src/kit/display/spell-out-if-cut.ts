import type { PointerEvent } from "react";

/** For `onPointerEnter` of a line that may be cut: pointing at it then shows all of it. */
export function spellOutIfCut({ currentTarget: line }: PointerEvent<HTMLElement>): void {
  line.title = line.scrollWidth > line.clientWidth ? line.textContent : "";
}
