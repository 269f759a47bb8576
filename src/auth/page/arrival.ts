import { isObject } from "@/kernel/api/loose-values";

// What the previous page handed over in the router's state, which may be anything after a reload or from a link.

export const routerValue = (state: unknown, name: string): unknown => (isObject(state) ? state[name] : undefined);

export function routerText(state: unknown, name: string): string | undefined {
  const value = routerValue(state, name);
  return value && typeof value !== "object" ? String(value) : undefined;
}

export const withRouterValues = (state: unknown, values: object): object => ({
  ...(isObject(state) && state),
  ...values,
});

export const arrivalEmail = (search: string, state: unknown): string =>
  routerText(state, "email") ?? new URLSearchParams(search).get("email") ?? "";
