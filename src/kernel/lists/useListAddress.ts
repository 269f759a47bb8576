import { use, useEffect, useEffectEvent, useState } from "react";
import { UNSAFE_DataRouterContext as RouterContext, useLocation, useNavigate, type Location } from "react-router";
import type { TableSort } from "@/kit/table/column";

const SEARCH_DELAY_MS = 300;

/** The router takes a moment to arrive; changes made meanwhile, by any list of the page, add up. */
const nextAddresses = new WeakMap<Location, URLSearchParams>();

export interface ListOptions<Filter extends string> {
  /** Each filter with its default; "" isn't sent. */
  filters?: Record<Filter, string>;
  sort?: TableSort;
  pageSize?: number;
  /** Goes before the names in the address, for a page with several lists. */
  prefix?: string;
}

/** A list's page, sort, search and filters, kept in the address. */
export function useListAddress<Filter extends string>(options: ListOptions<Filter>) {
  const { prefix = "", pageSize = 20 } = options;
  const location = useLocation();
  const navigate = useNavigate();
  const router = use(RouterContext)?.router;
  const address = new URLSearchParams(location.search);
  const read = (name: string) => address.get(prefix + name);
  const count = (name: string) => (/^[1-9]\d{0,5}$/.test(read(name) ?? "") ? Number(read(name)) : undefined);
  const defaults: Record<string, string> = options.filters ?? {};

  /** Any change but that of the page leads to the first page. */
  function change(values: Record<string, string | undefined>): void {
    // The router may be ahead of what is drawn, and no hook tells by how much.
    const current = router?.state.location ?? location;
    const next = nextAddresses.get(current) ?? new URLSearchParams(current.search);
    nextAddresses.set(current, next);
    for (const [name, value] of Object.entries({ page: undefined, ...values }))
      if (value === undefined || value === (defaults[name] ?? "")) next.delete(prefix + name);
      else next.set(prefix + name, value);
    const to = { search: next.toString(), hash: current.hash };
    void navigate(to, { replace: true, preventScrollReset: true, state: current.state });
  }

  /** Takes the list's names out of the address, when its dialog closes: the next list would open on the same page. */
  function forget(): void {
    const names = [...address.keys()].filter((name) => prefix && name.startsWith(prefix));
    if (names.length) change(Object.fromEntries(names.map((name) => [name.slice(prefix.length), undefined])));
  }

  const search = read("search") ?? "";
  const [typed, setTyped] = useState({ text: search, sent: search, over: search });
  // A link's search replaces the field's text; the field's own, arriving late, must not undo what was typed since.
  if (typed.over !== search)
    setTyped({ text: typed.sent === search ? typed.text : search, sent: search, over: search });
  const searchFor = useEffectEvent((text: string) => {
    if (text === typed.sent) return;
    setTyped((now) => ({ ...now, sent: text }));
    change({ search: text });
  });
  useEffect(() => {
    const text = typed.text.trim();
    const timer = setTimeout(() => searchFor(text), text ? SEARCH_DELAY_MS : 0);
    return () => clearTimeout(timer);
  }, [typed.text]);

  const names = Object.keys(defaults);
  const filters = Object.fromEntries(names.map((name) => [name, read(name) ?? defaults[name]])) as Record<
    Filter,
    string
  >;
  const activeCount = names.filter((name) => filters[name as Filter] !== defaults[name]).length;
  const sortKey = read("sort");
  const sort: TableSort | undefined = sortKey
    ? { key: sortKey, direction: read("direction") === "desc" ? "desc" : "asc" }
    : options.sort;

  return {
    page: count("page") ?? 1,
    request: { pageSize: Math.min(count("size") ?? pageSize, Math.max(pageSize, 100)), search, sort, filters },
    change,
    controls: {
      forget,
      filters,
      setFilters: (values: Partial<Record<Filter, string>>) => change(values),
      /** A search or a filter narrows the list. */
      isNarrowed: !!search || activeCount > 0,
      filterBar: {
        search: { value: typed.text, onChange: (text: string) => setTyped((now) => ({ ...now, text })) },
        activeCount,
        onClear: () => change(defaults),
      },
    },
  };
}
