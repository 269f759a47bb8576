/*
 * Draws a button for each section that is not hidden, in the order of BUILDER_SECTIONS, and
 * reports clicks through onSelect. It keeps no state: the caller decides which section is active
 * and what a click leads to. A count goes into the button's label and into a badge beside it, both
 * cut off at the same limit.
 */
import { useTranslation } from "react-i18next";
import { CountBadge } from "@/kit/badges/CountBadge";
import { cn } from "@/kit/cn";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { BUILDER_SECTIONS, type BuilderSection } from "./panels";

/**
 * The record is keyed by BuilderSection, so a new section does not type-check until it has an icon
 * here.
 */
const ICONS: Record<BuilderSection, IconName> = {
  pages: "document-copy",
  content: "all",
  media: "image",
  design: "water",
  events: "events",
  ideas: "intelligence",
  languages: "chat-bubble",
  forms: "invitation",
  visitors: "stats",
  domains: "geographics",
  history: "event-past",
  settings: "settings",
};
/** Larger counts show as this and a plus. */
const MOST_COUNTED = 99;

interface BuilderRailProps {
  /**
   * Undefined marks no button as current; the shell passes that while the side panel is folded
   * away.
   */
  active: BuilderSection | undefined;
  onSelect: (section: BuilderSection) => void;
  orientation?: "vertical" | "horizontal";
  counts?: Partial<Record<BuilderSection, number>>;
  hidden?: readonly BuilderSection[];
}

/** The editor's sections: a column at its side, or a bar along its foot. */
export function BuilderRail({
  active,
  onSelect,
  orientation = "vertical",
  counts = {},
  hidden = [],
}: BuilderRailProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.shell.rail" });
  const isVertical = orientation === "vertical";
  return (
    <nav
      aria-label={t("ariaLabel")}
      data-walkthrough="site-shell-rail"
      className={cn(
        "tw:flex tw:shrink-0 tw:gap-1 tw:border-line tw:bg-surface tw:p-1.5",
        isVertical ? "tw:flex-col tw:overflow-y-auto tw:border-r" : "tw:justify-between tw:overflow-x-auto tw:border-t",
      )}
    >
      {BUILDER_SECTIONS.filter((section) => !hidden.includes(section)).map((section) => {
        // A missing count is treated as zero, which gives the plain label and no badge.
        const count = counts[section] ?? 0;
        // The limit itself already gets the plus: 98 shows as 98, while 99 and 120 both show as
        // 99+. The badge below uses the same comparison, so change the two together.
        const shown = count >= MOST_COUNTED ? `${MOST_COUNTED}+` : String(count);
        // Serves as both tooltip and accessible name. The values sit inside replace, so i18next
        // only inserts them and does not take count, which is text such as 99+, for a plural
        // number.
        const label = count ? t("withCount", { replace: { label: t(section), count: shown } }) : t(section);
        return (
          <span key={section} className="tw:relative tw:shrink-0">
            <OverlayTrigger tooltip={label} placement={isVertical ? "right" : "top"}>
              <button
                type="button"
                aria-label={label}
                aria-current={section === active || undefined}
                data-walkthrough={`site-rail-${section}`}
                onClick={() => onSelect(section)}
                className="tw:grid tw:size-10 tw:place-items-center tw:rounded-control tw:text-ink-soft tw:-outline-offset-2 tw:hover:bg-hover tw:hover:text-ink tw:aria-[current=true]:bg-accent-soft tw:aria-[current=true]:text-accent-strong tw:pointer-coarse:size-11"
              >
                <Icon name={ICONS[section]} size={20} />
              </button>
            </OverlayTrigger>
            {count > 0 && (
              // The button's name says it too.
              <span aria-hidden className="tw:pointer-events-none tw:absolute tw:top-0 tw:right-0 tw:flex">
                <CountBadge
                  count={count >= MOST_COUNTED ? MOST_COUNTED + 1 : count}
                  max={MOST_COUNTED}
                  tone="accent"
                  size="sm"
                />
              </span>
            )}
          </span>
        );
      })}
    </nav>
  );
}
