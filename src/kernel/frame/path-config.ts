import { getRouteConfig, getWhiteLabelConfig, type WhiteLabelEntry } from "./white-label";

function fits(pattern: string, path: string): boolean {
  const steps = path.replace(/(.)\/$/, "$1").split("/");
  const wanted = pattern.replace(/\/\*$/, "").split("/");
  const hasLength = pattern.endsWith("/*") ? steps.length >= wanted.length : steps.length === wanted.length;
  return hasLength && wanted.every((step, at) => step.startsWith(":") || step === steps[at]);
}

/** The white-label settings of the page at a path, for those who know its address and not its route. */
export const getPathConfig = (path: string): WhiteLabelEntry =>
  getRouteConfig(Object.keys(getWhiteLabelConfig()).find((pattern) => fits(pattern, path)));
