/*
 * Draws the filter controls of the work list and keeps no filter values of its own. Each control
 * reports a partial change through `onChange`, and the owner hands the new values back in
 * `filters`. The values are strings, with the empty string for no filter, so ids and nulls are
 * converted where a control needs them. The assignee choices come from `assigneeSource`, with one
 * more in front for items that nobody has been given.
 */
import { useTranslation } from "react-i18next";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { SearchSelect, type OptionSource } from "@/kernel/pickers/SearchSelect";
import { Select } from "@/kit/select/Select";
import { FilterBar } from "@/kit/table/FilterBar";
import { useSocialAccounts } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { assigneeSource, type AssigneeOption } from "./work-assignees";
import { WORK_ITEM_KINDS } from "./work-access";
import { UNASSIGNED, WORK_ITEM_PRIORITIES } from "./work-items";

/**
 * `countFilters` goes through these keys and clearing writes these values back, so a new filter
 * has to be added here to be counted and cleared. `overdue` belongs to them although its checkbox
 * stands outside this bar.
 */
export const NO_FILTERS = { priority: "", kind: "", account_id: "", event_id: "", assignee: "", overdue: "" };
type Filters = typeof NO_FILTERS;

/**
 * `status` sits in the same object on the page but isn't a key of `NO_FILTERS`, so it doesn't
 * count. Priority "high" with overdue "1" gives 2 under whichever status.
 */
export const countFilters = (filters: Filters) =>
  Object.keys(NO_FILTERS).filter((name) => filters[name as keyof Filters]).length;

interface WorkItemFiltersProps {
  brandId: string;
  filters: Filters;
  onChange: (filters: Partial<Filters>) => void;
}

export function WorkItemFilters({ brandId, filters, onChange }: WorkItemFiltersProps) {
  const { t } = useTranslation("socialWork");
  // Called as a function while rendering, not used as a component. A value that matches no option
  // becomes null and leaves the placeholder standing; clearing gives no option, which is stored as
  // the empty string.
  const choice = (name: "priority" | "kind", all: string, options: { value: string; label: string }[]) => (
    <Select
      ariaLabel={t(`filters.${name}`)}
      placeholder={all}
      isClearable
      options={options}
      value={options.find(({ value }) => value === filters[name]) ?? null}
      onChange={(option) => onChange({ [name]: option?.value ?? "" })}
    />
  );
  return (
    <FilterBar activeCount={countFilters(filters)} onClear={() => onChange(NO_FILTERS)}>
      {choice(
        "priority",
        t("filters.allPriorities"),
        WORK_ITEM_PRIORITIES.map((value) => ({ value, label: t(`priority.${value}`) })),
      )}
      {choice(
        "kind",
        t("filters.allKinds"),
        WORK_ITEM_KINDS.map((value) => ({ value, label: t(`kinds.${value}`) })),
      )}
      <AccountFilter brandId={brandId} value={filters.account_id} onChange={(account_id) => onChange({ account_id })} />
      <EventPicker
        brandId={brandId}
        ariaLabel={t("filters.event")}
        placeholder={t("filters.allEvents")}
        isClearable
        value={filters.event_id}
        onChange={(event_id: string) => onChange({ event_id })}
      />
      <AssigneeFilter brandId={brandId} value={filters.assignee} onChange={(assignee) => onChange({ assignee })} />
    </FilterBar>
  );
}

interface FilterProps {
  brandId: string;
  value: string;
  onChange: (value: string) => void;
}

/**
 * The selector works with a number or null, the filters with text: "12" goes in as 12, "" becomes
 * 0 and then null, and no choice comes back as "".
 */
function AccountFilter({ brandId, value, onChange }: FilterProps) {
  const { data: accounts = [] } = useSocialAccounts(brandId);
  return (
    <SocialAccountSelector
      accounts={accounts}
      allowAll
      value={Number(value) || null}
      onChange={(id) => onChange(id ? String(id) : "")}
    />
  );
}

function AssigneeFilter({ brandId, value, onChange }: FilterProps) {
  const { t } = useTranslation("socialWork");
  const people = assigneeSource(brandId, t("assignment.moreResults"));
  const nobody: AssigneeOption = { value: UNASSIGNED, label: t("filters.unassigned") };
  const source: OptionSource<AssigneeOption> = {
    key: [...people.key, "filter"],
    // "Unassigned" is no person the server could find, so it is put first only while nothing is
    // typed. Because the results differ from those of `people`, the key above has a part of its
    // own.
    async search(text, at) {
      const found = await people.search(text, at);
      return { ...found, options: text ? found.options : [nobody, ...found.options] };
    },
    async find(id) {
      const { options } = await people.search("", { offset: 0, page: 1 });
      return options.find((option) => option.value === id) ?? { value: id, label: t("formerMember") };
    },
  };
  return (
    <SearchSelect
      source={source}
      known={[nobody]}
      ariaLabel={t("filters.assignee")}
      placeholder={t("filters.anyone")}
      noOptionsMessage={t("assignment.noMatches")}
      isClearable
      value={value}
      onChange={onChange}
    />
  );
}
