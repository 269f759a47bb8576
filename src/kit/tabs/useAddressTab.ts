import { useNavigate, useParams, useSearchParams } from "react-router";
import type { TabProps } from "./Tab";

/**
 * The tab that the address names (as `?tab=`, or below `path`), else `start` or the first that can be chosen, and the way
 * to change it. Under a `parameter` that is named, that one is left out of the address.
 */
export function useAddressTab<Value extends string>(
  tabs: readonly Pick<TabProps<Value>, "value" | "disabled">[],
  path?: string,
  parameter?: string,
  start?: Value,
) {
  const [search, setSearch] = useSearchParams();
  const navigate = useNavigate();
  const { tab: inPath } = useParams();
  const asked = path ? inPath : search.get(parameter ?? "tab");
  const usable = tabs.filter((tab) => !tab.disabled);
  const first = usable.find((tab) => tab.value === start) ?? usable[0];
  const selected = (usable.find((tab) => tab.value === asked) ?? first)?.value;
  function select(value: Value): void {
    const next = new URLSearchParams(search);
    const how = { replace: true, preventScrollReset: true };
    // They belong to the tab that is left.
    for (const name of ["page", "pane"]) next.delete(name);
    if (path) return void navigate({ pathname: `${path}/${value}`, search: next.toString() }, how);
    if (parameter && value === first?.value) next.delete(parameter);
    else next.set(parameter ?? "tab", value);
    setSearch(next, how);
  }
  return [selected, select] as const;
}
