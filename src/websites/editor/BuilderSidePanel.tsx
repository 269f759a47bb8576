/*
 * Shows the panel of the chosen section and passes its unsaved and busy states to the leave guard
 * under that section's name. Folding only hides the aside, so a mounted panel keeps its state. The
 * content panel stays mounted from its first opening on, hidden while another section is shown;
 * the other panels are unmounted when the section changes. Each panel sits in its own Body, which
 * catches its errors and shows a placeholder while it loads.
 */
import { Suspense, useCallback, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { PANELS, type BuilderSection, type PanelProps } from "./panels";
import type { LeaveGuard } from "./useLeaveGuard";

/** Panels with tables, texts or pictures take more room. */
const WIDE: readonly BuilderSection[] = [
  "content",
  "media",
  "events",
  "languages",
  "visitors",
  "forms",
  "domains",
  "settings",
];

interface BuilderSidePanelProps extends Pick<PanelProps, "brandId" | "site" | "goTo" | "place"> {
  section: BuilderSection;
  guard: LeaveGuard;
  isCollapsed: boolean;
  onCollapse: () => void;
  /** It then covers the whole editor. */
  isSmall: boolean;
}

/** The chosen section's panel. While it is folded away it keeps what was typed. */
export function BuilderSidePanel(props: BuilderSidePanelProps) {
  const { section, isCollapsed, onCollapse, isSmall, place, ...shared } = props;
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.shell" });
  // Turns true when content is first opened and is not set back, so the content panel is not
  // mounted before anyone has asked for it.
  const [hasOpenedContent, setHasOpenedContent] = useState(section === "content");
  // Setting state while rendering makes React repeat this render before it draws the children, so
  // no empty panel appears in between. The check of hasOpenedContent ends the repetition after one
  // round.
  if (section === "content" && !hasOpenedContent) setHasOpenedContent(true);

  const title = t(`rail.${section}`);
  return (
    <aside
      hidden={isCollapsed}
      aria-label={title}
      data-walkthrough="site-shell-panel"
      className={cn(
        "tw:flex tw:min-h-0 tw:flex-col tw:bg-surface tw:[[hidden]]:hidden",
        isSmall ? "tw:absolute tw:inset-0 tw:z-2" : "tw:shrink-0 tw:border-r tw:border-line",
        !isSmall && (WIDE.includes(section) ? "tw:w-[400px]" : "tw:w-[320px]"),
      )}
    >
      <header className="tw:flex tw:h-12 tw:shrink-0 tw:items-center tw:justify-between tw:border-b tw:border-line tw:pr-2 tw:pl-4">
        <h2 className="tw:text-base tw:font-semibold">{title}</h2>
        <Button
          variant="ghost"
          size="icon"
          aria-label={t(isSmall ? "closePanel" : "collapsePanel")}
          onClick={onCollapse}
          startIcon={<Icon name={isSmall ? "cross" : "chevron-left"} size={18} />}
        />
      </header>
      {/* The list and the open entry of the content outlive a look at another section. */}
      {hasOpenedContent && (
        <Body isShown={section === "content"}>
          <Panel {...shared} section="content" place={section === "content" ? place : undefined} />
        </Body>
      )}
      {section !== "content" && (
        <Body key={section} isShown>
          <Panel {...shared} section={section} place={place} />
        </Body>
      )}
    </aside>
  );
}

function Body({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  // The boundary and the placeholder lie inside the scrolling box, so a panel that fails or is
  // still loading leaves the header and its close button in place.
  return (
    <div hidden={!isShown} className="tw:min-h-0 tw:grow tw:overflow-y-auto tw:overscroll-contain tw:p-4">
      <ErrorBoundary>
        <Suspense fallback={<LoadingPanel rows={4} />}>{children}</Suspense>
      </ErrorBoundary>
    </div>
  );
}

/**
 * The type leaves out onUnsaved and onBusy because both are made here from the guard, so a caller
 * cannot report under another section's name.
 */
function Panel({ section, guard, ...rest }: Omit<PanelProps, "onUnsaved" | "onBusy"> & PanelIdentity) {
  const { setUnsaved, setBusy } = guard;
  const SectionPanel = PANELS[section];
  // Tied to the section this Panel was given, not to the one in view: the hidden content panel
  // still reports as content while design is open. Memoised so that the section's panel gets the
  // same function on each render.
  const onUnsaved = useCallback((isUnsaved: boolean) => setUnsaved(section, isUnsaved), [setUnsaved, section]);
  const onBusy = useCallback((isBusy: boolean) => setBusy(section, isBusy), [setBusy, section]);
  return <SectionPanel {...rest} onUnsaved={onUnsaved} onBusy={onBusy} />;
}

interface PanelIdentity {
  section: BuilderSection;
  guard: LeaveGuard;
}
