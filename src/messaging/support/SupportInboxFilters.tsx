/*
 * Draws the filter controls above the support inbox: tabs for the status, a search field, and one
 * select each for channel and assignee. It keeps no state of its own. Values are read from the
 * `filters` of the paged list it is handed, and a change goes back through `setFilters` with just
 * the key that changed.
 */
import { useTranslation } from "react-i18next";
import type { usePagedList } from "@/kernel/lists/usePagedList";
import { Select } from "@/kit/select/Select";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { SUPPORT_CHANNELS, type SupportThread } from "../support-thread";

interface Props {
  list: ReturnType<typeof usePagedList<SupportThread, "status" | "channel" | "assignee">>;
  walkthroughId: string;
}

export function SupportInboxFilters({ list: { filters, setFilters, filterBar }, walkthroughId }: Props) {
  const { t } = useTranslation("supportInbox");
  // The value "" means no restriction, and it is also what the inbox page starts both filters
  // with. A filter value that matches none of these options shows as null in its select, and a
  // cleared select writes "" back.
  const choices = {
    channel: [
      { value: "", label: t("filters.allChannels") },
      ...SUPPORT_CHANNELS.map((value) => ({ value, label: t(`channels.${value}`) })),
    ],
    assignee: [
      { value: "", label: t("filters.anyoneAssignee") },
      { value: "brand", label: t("assignees.brand") },
      { value: "ksr_support", label: t("assignees.ksrSupport") },
    ],
  };
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <TabsGroup
        aria-label={t("filters.statusLabel")}
        tabs={["active", "resolved", "all"].map((value) => ({ value, label: t(`filters.${value}`) }))}
        selectedValue={filters.status}
        onChange={(status) => setFilters({ status })}
      />
      <FilterBar
        {...filterBar}
        search={{ ...filterBar.search, placeholder: t("filters.searchPlaceholder") }}
        walkthroughId={walkthroughId}
      >
        {(["channel", "assignee"] as const).map((name) => (
          <Select
            key={name}
            ariaLabel={t(`filters.${name}Label`)}
            options={choices[name]}
            value={choices[name].find(({ value }) => value === filters[name]) ?? null}
            onChange={(option) => setFilters({ [name]: option?.value ?? "" })}
          />
        ))}
      </FilterBar>
    </div>
  );
}
