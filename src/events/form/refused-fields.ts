import type { FormErrors } from "./validation";

/** What the server said of a form's fields, and the values that it said it of. */
export interface Refusal<Values> {
  values: Values;
  errors: FormErrors;
}

/** The server's messages stay beside their fields for as long as those hold the refused values. */
export function standingRefusals<Values extends object>(refusal: Refusal<Values> | undefined, values: Values) {
  if (!refusal) return {};
  const isUnchanged = (name: string) =>
    name in values && Reflect.get(values, name) === Reflect.get(refusal.values, name);
  return Object.fromEntries(Object.entries(refusal.errors).filter(([name]) => isUnchanged(name)));
}
