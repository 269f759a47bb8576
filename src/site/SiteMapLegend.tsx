/*
 * Draws a titled grid of map symbols with their labels, and adds a count where an entry stands for
 * more than one place.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import type { LegendEntry } from "./site-map-legend";
import { SiteMapIconBadge } from "./SiteMapIconBadge";

interface SiteMapLegendProps {
  entries: readonly LegendEntry[];
  title?: string;
}

export function SiteMapLegend({ entries, title }: SiteMapLegendProps) {
  const { t } = useTranslation("eventSiteMap");
  // A generated id ties the section to its heading and stays unique when two legends share a page.
  const titleId = useId();
  // Comes after the hooks, which have to run on every render, even when there is nothing to show.
  if (!entries.length) return null;
  return (
    <section aria-labelledby={titleId}>
      <h2 id={titleId} className="tw:mb-2 tw:text-base tw:font-medium">
        {title ?? t("legend.title")}
      </h2>
      <ul className="tw:grid tw:gap-x-6 tw:gap-y-2 tw:sm:grid-cols-2 tw:lg:grid-cols-3">
        {entries.map(({ icon, colour, label, count }) => (
          <li key={`${icon} ${label}`} className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
            <SiteMapIconBadge icon={icon} colour={colour} size={18} />
            <span className="tw:truncate">{label}</span>
            {count > 1 && <span className="tw:text-ink-soft">× {count}</span>}
          </li>
        ))}
      </ul>
    </section>
  );
}
