/*
 * Shows how each section of the workspace stands, as a grid of tiles that open the section or what
 * is suggested for it. Once the states have loaded, the sections are ranked and cut to a short
 * list, and a button switches to the full one. The tiles keep no state of their own: clicks go to
 * the caller through the two openers, which are passed down untouched.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { CountBadge } from "@/kit/badges/CountBadge";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Card } from "@/kit/layout/Card";
import { CircularProgress } from "@/kit/status/CircularProgress";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import type { SectionTile } from "../frame/overview";
import type { SectionKey } from "../sections";

interface Section {
  tab: SectionKey;
  label: string;
}
/**
 * Looked up by a section's tab. A section can be missing here, and then counts as having nothing
 * in it.
 */
type Tiles = Partial<Record<string, SectionTile>>;

interface Openers {
  onOpenSection: (tab: SectionKey) => void;
  /** Shows what Orin suggests for the section. */
  onOpenSuggestion: (tab: SectionKey) => void;
}

interface SectionTilesCardProps extends Openers {
  /** In the workspace's order. */
  sections: readonly Section[];
  states: Loadable<Tiles>;
}

/**
 * Six or fewer sections all fit, so the button for showing more doesn't appear.
 */
const SHORT_LIST = 6;

/** With these a workspace begins that has nothing in it yet. */
const FIRST_STEPS = new Set<SectionKey>(["artists", "stages", "schedule", "crew", "budget", "tasks"]);

/** The sections that need somebody, and then those that hold something, as far as there is room. */
function shortList(sections: readonly Section[], tiles: Tiles): readonly Section[] {
  // Lower ranks come first: 0 needs somebody, 1 holds something, 2 is an empty first step, 3 is
  // any other empty section.
  const rankOf = ({ tab }: Section) => {
    const { needsAttention = 0, count, total } = tiles[tab] ?? {};
    if (needsAttention > 0) return 0;
    // A count or total of 0 is treated like a missing one. An empty "budget" thus ranks 2, and
    // with a count of 4 it ranks 1.
    return count || total ? 1 : FIRST_STEPS.has(tab) ? 2 : 3;
  };
  // toSorted returns a copy, which matters because the same sections are shown in their own order
  // when all are asked for. Its sort is stable, so sections of equal rank keep the workspace's
  // order. Given empty tasks, a budget holding 4 and a crew that needs attention, the result is
  // crew, budget, tasks.
  return sections.toSorted((one, other) => rankOf(one) - rankOf(other)).slice(0, SHORT_LIST);
}

/** How each section stands. */
export function SectionTilesCard({ sections, states, ...openers }: SectionTilesCardProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "tiles" });
  const [showsAll, setShowsAll] = useState(false);
  return (
    <Card icon="statistics" title={t("title")} data-walkthrough="em-today-tiles">
      <LoadState of={states} failedTitle={t("error")} loading={<LoadingTiles />}>
        {(tiles) => {
          // Ranking needs the loaded tiles, so it happens in here. The short list is worked out
          // even while all are shown, because its length decides whether the button stays. Showing
          // all returns to the workspace's order, so tiles can change places.
          const short = shortList(sections, tiles);
          return (
            <>
              <ul className={GRID}>
                {(showsAll ? sections : short).map(({ tab, label }) => (
                  <SectionTileView key={tab} tab={tab} label={label} state={tiles[tab]} {...openers} />
                ))}
              </ul>
              {short.length < sections.length && (
                <Button
                  variant="tertiary"
                  size="sm"
                  className="tw:mt-4"
                  aria-expanded={showsAll}
                  onClick={() => setShowsAll(!showsAll)}
                >
                  {showsAll ? t("showFewer") : t("showAll", { count: sections.length })}
                </Button>
              )}
            </>
          );
        }}
      </LoadState>
    </Card>
  );
}

/**
 * Shared with the loading tiles, so that the placeholders fall into the same columns as the real
 * ones.
 */
const GRID = "tw:grid tw:grid-cols-[repeat(auto-fill,minmax(210px,1fr))] tw:gap-3";

/**
 * An output element is a status region for screen readers, and its label is all they get, as the
 * pulsing blocks hold no text.
 */
function LoadingTiles() {
  const { t } = useTranslation("eventOps", { keyPrefix: "common" });
  return (
    <output aria-label={t("loading")} className={GRID}>
      {["a", "b", "c", "d"].map((tile) => (
        <div key={tile} className="tw:h-[104px] tw:animate-pulse tw:rounded-control tw:bg-sunken" />
      ))}
    </output>
  );
}

interface SectionTileViewProps extends Section, Openers {
  state: SectionTile | undefined;
}

/**
 * Screen readers get one sentence with the section and its status, and the visible parts of the
 * button are hidden from them so that nothing is read twice. The suggestion has a button beside
 * the first one and not inside it, since buttons can't be nested.
 */
function SectionTileView({ tab, label, state, onOpenSection, onOpenSuggestion }: SectionTileViewProps) {
  const { t } = useTranslation("eventOps");
  const { headline, count, total, done, needsAttention = 0, suggestionId, suggestionCount } = state ?? {};
  const status = headline ? t(headline.key, headline.params) : t("tiles.generic.empty");
  // A share needs a total above 0, which also avoids dividing by zero, and a known done. With 3 of
  // 8 done it is 37.5, rounded to 38. A done of 0 gives 0, which is still drawn as a ring because
  // the test below is for undefined. Without a share the count is shown, or a dash where that is 0
  // or missing.
  const percent = total && total > 0 && done != null ? Math.round((done / total) * 100) : undefined;
  return (
    <li
      data-section={tab}
      className="tw:flex tw:flex-col tw:rounded-control tw:border tw:border-line tw:hover:border-line-strong"
    >
      <button
        type="button"
        onClick={() => onOpenSection(tab)}
        className="tw:flex tw:grow tw:items-center tw:gap-3 tw:rounded-control tw:p-3 tw:text-left tw:hover:bg-hover"
      >
        <span className="tw:sr-only">{t("tiles.open", { section: label, status })}</span>
        <span aria-hidden="true" className="tw:contents">
          {percent === undefined ? (
            <span className="tw:grid tw:size-11 tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-sunken tw:text-base tw:font-semibold tw:tabular-nums">
              {count || "–"}
            </span>
          ) : (
            <CircularProgress value={percent} size={44} strokeWidth={4} />
          )}
          <span className="tw:min-w-0 tw:grow">
            <span className="tw:flex tw:items-center tw:gap-1.5 tw:font-medium">
              <span className="tw:hyphens-auto tw:wrap-anywhere">{label}</span>
              {needsAttention > 0 && <CountBadge count={needsAttention} tone="danger" size="sm" />}
            </span>
            <span className="tw:block tw:text-sm tw:text-ink-soft">{status}</span>
          </span>
        </span>
      </button>
      {suggestionId && (
        <Button
          variant="transparent"
          size="sm"
          className="tw:mx-1 tw:mb-1 tw:self-start"
          startIcon={<AssistantMark size={14} />}
          onClick={() => onOpenSuggestion(tab)}
        >
          {t("tiles.suggestion", { count: suggestionCount })}
        </Button>
      )}
    </li>
  );
}
