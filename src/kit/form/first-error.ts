/** The path of the first message among a form's errors, depth first: "tickets.1.price". */
export function firstErrorPath(errors: unknown, path = ""): string | undefined {
  if (typeof errors === "string") return errors ? path : undefined;
  if (typeof errors !== "object" || errors === null) return undefined;
  for (const [key, inner] of Object.entries(errors)) {
    const found = firstErrorPath(inner, path ? `${path}.${key}` : key);
    if (found) return found;
  }
  return undefined;
}

/** What shows a field: the wrapper marked `data-field-name`, else the element of that name or id. */
export function findField(name: string): Element | undefined {
  const quoted = JSON.stringify(name);
  // A dialog's form may use the names of the page behind it.
  const usable = (selector: string) =>
    [...document.querySelectorAll(selector)].find((one) => !one.closest("[inert]:not([data-fold])"));
  return (
    usable(`[data-field-name=${quoted}]`) ??
    usable(`[name=${quoted}]:not(meta, [type="hidden"])`) ??
    usable(`[id=${quoted}]`)
  );
}

const ANSWER = "input:not([type=hidden], [hidden], :disabled), textarea, [role=combobox], [contenteditable=true]";

/** Puts the user where the field is answered, past a button beside its label. */
export function focusField(field: Element): void {
  const first = (selector: string) =>
    field.matches(selector) ? (field as HTMLElement) : field.querySelector<HTMLElement>(selector);
  (first(ANSWER) ?? first("button"))?.focus({ preventScroll: true });
}
