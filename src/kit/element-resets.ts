/* Pages may carry styles of their own for every input and label. These keep them off one element of the kit;
   each serves as a ref callback. */

type Styles = Record<string, string>;

function force(element: HTMLElement | null | undefined, styles: Styles): void {
  for (const [name, value] of Object.entries(styles)) element?.style.setProperty(name, value, "important");
}

export function globalInputReset(element?: HTMLElement | null): void {
  force(element, { "box-shadow": "none", outline: "none", border: "none", cursor: "inherit" });
}

export function globalLabelReset(element?: HTMLElement | null): void {
  force(element, { display: "flex", "align-items": "center" });
}

/** Hides an element from sight and keeps it for assistive technology. */
export function globalHiddenInputReset(element?: HTMLElement | null): void {
  force(element, {
    position: "absolute",
    visibility: "visible",
    width: "1px",
    height: "1px",
    margin: "-1px",
    padding: "0",
    border: "none",
    "clip-path": "inset(50%)",
    overflow: "hidden",
    "white-space": "nowrap",
    outline: "none",
    "box-shadow": "none",
  });
}
