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

const CONTROL = "input:not([type=hidden], :disabled), textarea, [role=combobox], [contenteditable=true], button";

/** Puts the user where the field is answered. */
export const focusField = (field: Element): void =>
  [field, ...field.querySelectorAll(CONTROL)]
    .find((one): one is HTMLElement => one.matches(CONTROL))
    ?.focus({ preventScroll: true });
