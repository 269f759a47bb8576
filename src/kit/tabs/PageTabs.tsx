import { Suspense, useState, type ReactNode } from "react";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { LoadingPanel } from "../status/LoadingPanel";
import { useAddressTab } from "./useAddressTab";
import type { TabProps } from "./Tab";
import { TabsGroup } from "./TabsGroup";

export interface PageTab extends TabProps<string> {
  label: string;
  content: ReactNode;
  /** Once opened it stays behind the others, for a form with unsaved changes. */
  keepAlive?: boolean;
}

export interface PageTabsProps {
  /** May have gaps, for `mayEdit && { value, label, content }`. */
  tabs: readonly (PageTab | false | null | undefined)[];
  label?: string;
  /** For a route that ends in `/:tab?`: its address without the tab. */
  path?: string;
  /** The address's parameter in place of `tab`, such as "view"; it leaves the first tab out. */
  parameter?: string;
  /** The tab that opens by itself, where that isn't the first. */
  start?: string;
  walkthroughId?: string;
}

/** Tabs with their content; the address's `tab` parameter holds the choice. */
export function PageTabs({ tabs: given, label, path, parameter, start, walkthroughId }: PageTabsProps) {
  const tabs = given.filter((tab) => !!tab);
  const [selected, select] = useAddressTab(tabs, path, parameter, start);
  const [visited, setVisited] = useState([selected]);
  if (!visited.includes(selected)) setVisited([...visited, selected]);
  const drawn = tabs.filter(({ value, keepAlive }) => value === selected || (keepAlive && visited.includes(value)));

  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      <TabsGroup
        variant="sections"
        tabs={tabs}
        selectedValue={selected}
        onChange={select}
        aria-label={label}
        data-walkthrough={walkthroughId}
      />
      {drawn.map((tab) => (
        <div
          key={tab.value}
          role="tabpanel"
          aria-label={tab.label}
          hidden={tab.value !== selected}
          className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4"
        >
          <ErrorBoundary label={tab.label}>
            <Suspense fallback={<LoadingPanel />}>{tab.content}</Suspense>
          </ErrorBoundary>
        </div>
      ))}
    </div>
  );
}
