import { appConfig } from "../config";

export type QueryValue = string | number | boolean | null | undefined;
export type QueryParams = Record<string, QueryValue | readonly QueryValue[]>;

/** The query text of a set of values: empty ones are left out, a list repeats its name with brackets ("ids[]"). */
export function toQueryText(params: QueryParams = {}): string {
  const query = new URLSearchParams();
  for (const [name, value] of Object.entries(params)) {
    const isList = Array.isArray(value);
    for (const each of isList ? value : [value])
      if (each !== undefined && each !== null)
        query.append(isList && !name.endsWith("[]") ? `${name}[]` : name, String(each));
  }
  return query.toString();
}

/** Browsers leave these out of an address, and take "\\" for "/". */
const UNSEEN = /[\t\r\n]/g;
const CLIMB = /(^|[/\\])\.\.?([/\\]|$)/;

/**
 * Whether a path has a step "." or "..", also once a proxy has decoded it: it leads elsewhere than it seems to. Ids in it
 * come from the page's address, which is anybody's to write.
 */
export function climbs(path: string): boolean {
  const [steps = ""] = path.replaceAll(UNSEEN, "").split(/[?#]/);
  return CLIMB.test(steps.replaceAll(/%(2e|2f|5c)/gi, decodeURIComponent));
}

/** The full address of a path under the API base, such as "/api/tours". A path that climbs is as good as missing. */
export function buildApiAddress(path: string, params?: QueryParams): string {
  // A message of this kind is never shown, as that of `fetch` isn't.
  if (climbs(path)) throw Object.assign(new TypeError("No such path"), { status: 404 });
  const query = toQueryText(params);
  const mark = path.includes("?") ? "&" : "?";
  return `${appConfig.API_BASE.replace(/\/$/, "")}/${path.replace(/^\//, "")}${query && mark + query}`;
}

/** The parameters of a query text, with or without its "?"; of a repeated name, the last. */
export const parseQueryString = (text: string): Record<string, string | undefined> =>
  Object.fromEntries(new URLSearchParams(text));

/** The query of a list's filters: `{ type: "generic" }` goes as "filter[type]=generic". */
export const buildQueryParams = (filters: QueryParams): QueryParams =>
  Object.fromEntries(Object.entries(filters).map(([name, value]) => [`filter[${name}]`, value]));
