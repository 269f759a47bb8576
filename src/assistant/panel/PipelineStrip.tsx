/*
 * Shows a brand's pipeline events as a strip that folds. The hook supplies both the events and the
 * connection state: the events fill the badge and the rows, the connection only colours the dot.
 * Without events nothing is drawn at all.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { PipelineRows } from "@/workspace/PipelineRows";
import { usePipelineEvents } from "@/workspace/usePipelineEvents";

/**
 * Seven events, for example, give four rows and a line that counts the other three.
 */
const MAX_ROWS = 4;

/** What the brand's intelligence pipeline is reading meanwhile. */
export function PipelineStrip({ brandId }: { brandId?: number | null }) {
  const { t } = useTranslation("agent", { keyPrefix: "pipeline" });
  const { events, connected } = usePipelineEvents(brandId);
  // This outlasts a spell without events, since the component stays mounted while it draws
  // nothing.
  const [isCollapsed, setCollapsed] = useState(false);
  // This has to stay below the hooks, as React needs the same hooks to run on every render.
  if (!events.length) return null;
  return (
    <div className="tw:shrink-0 tw:border-b tw:border-line tw:px-4 tw:text-xs">
      <button
        type="button"
        aria-expanded={!isCollapsed}
        onClick={() => setCollapsed(!isCollapsed)}
        className="tw:flex tw:h-9 tw:w-full tw:items-center tw:gap-2 tw:font-medium"
      >
        <StatusDot size="sm" color={connected ? statusColors.healthy : statusColors.inert} />
        {t("title")}
        <Badge as="span" size="small" variant="silver" text={events.length > 99 ? "99+" : events.length} />
        <Icon name="caret-down" size={12} className={cn("tw:ml-auto", isCollapsed && "tw:-rotate-90")} />
      </button>
      {!isCollapsed && (
        <div className="tw:pb-2">
          <PipelineRows events={events.slice(0, MAX_ROWS)} rowClassName="tw:py-0.5" />
          {events.length > MAX_ROWS && (
            <p className="tw:text-center tw:text-2xs tw:text-ink-faint">
              {t("older", { count: events.length - MAX_ROWS })}
            </p>
          )}
        </div>
      )}
    </div>
  );
}
