/*
 * Draws the assistant's tabs as a row that scrolls sideways and keeps the active one in view. The
 * tabs and the active id come from the store, and presses go back to it through selectTab and
 * closeTab, so the strip holds no state of its own. A change in the store redraws the row, and an
 * effect then scrolls to the active tab if its id, title or run has changed.
 */
import { memo, useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import type { AssistantTabs } from "../conversation/assistant-tabs";
import { useTabsState } from "../conversation/useAssistantTabs";

export const TabStrip = memo(function TabStrip({ store }: { store: AssistantTabs }) {
  const { t } = useTranslation("agent", { keyPrefix: "panel.tab" });
  const { tabs, activeTabId } = useTabsState(store, (state) => state);
  // Only the active tab's item is given this ref. React moves it to the new item before effects
  // run, so the effect below finds the tab that has just become active.
  const active = useRef<HTMLLIElement>(null);
  // Undefined if no tab has the active id; the effect's dependencies allow for that.
  const shown = tabs.find(({ id }) => id === activeTabId);
  // Its title and its dot make a tab wider.
  useEffect(() => {
    // With "nearest" a tab already in full view causes no scrolling.
    active.current?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, [activeTabId, shown?.title, shown?.runId]);

  // A tab shows one dot at most: a pending approval comes before a run in progress, as it waits
  // for the user. The close button is a sibling of the select button, since buttons can't be
  // nested, and it is left out when one tab remains.
  return (
    <ul
      aria-label={t("list")}
      className="tw:flex tw:shrink-0 tw:gap-1 tw:scroll-px-3 tw:overflow-x-auto tw:border-b tw:border-line tw:px-3 tw:py-1.5"
    >
      {tabs.map(({ id, title, runId, pendingApprovals }) => (
        <li
          key={id}
          ref={id === activeTabId ? active : undefined}
          className={cn(
            "tw:flex tw:h-8 tw:shrink-0 tw:items-center tw:rounded-control tw:text-sm",
            id === activeTabId ? "tw:bg-sunken tw:font-medium" : "tw:text-ink-soft tw:hover:bg-hover",
          )}
        >
          <button
            type="button"
            title={title}
            aria-current={id === activeTabId}
            onClick={() => store.selectTab(id)}
            className="tw:flex tw:h-full tw:items-center tw:gap-1.5 tw:rounded-control tw:px-2.5"
          >
            {pendingApprovals.size > 0 ? (
              <StatusDot size="sm" color={statusColors.waiting} ariaLabel={t("approvalPendingAriaLabel")} />
            ) : (
              runId && (
                <StatusDot
                  size="sm"
                  color={statusColors.active}
                  ariaLabel={t("runInProgressAriaLabel")}
                  className="tw:animate-pulse"
                />
              )
            )}
            <span className="tw:max-w-35 tw:truncate">{title}</span>
          </button>
          {tabs.length > 1 && (
            <button
              type="button"
              aria-label={t("closeAriaLabel", { title })}
              title={t("closeAriaLabel", { title })}
              onClick={() => store.closeTab(id)}
              className="tw:mr-1 tw:-ml-1.5 tw:grid tw:size-6 tw:place-items-center tw:rounded-tag tw:hover:bg-line"
            >
              <Icon name="cross" size={10} />
            </button>
          )}
        </li>
      ))}
    </ul>
  );
});
