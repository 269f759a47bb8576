/*
 * Lists the workspace's sections as links, first the ungrouped ones and then groups that fold. The
 * order and the opened section come from `useSectionList`, the counts of what needs attention from
 * its overview, and only the folding is kept here. Opening a section unfolds its group during
 * rendering, and an effect then scrolls its link into view. While the list is being arranged, the
 * `nav` stays but is empty.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { CountBadge } from "@/kit/badges/CountBadge";
import { cn } from "@/kit/cn";
import { Caret } from "@/kit/icons/Caret";
import { Icon } from "@/kit/icons/Icon";
import { fadeEdges } from "@/kit/layout/fade-edges";
import { SetupMenu, type SetupPart } from "../set-up/SetupMenu";
import type { SectionGroup } from "../section-groups";
import { sectionAddress, type SectionKey } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { useSectionList } from "./useSectionList";

const ENTRY =
  "tw:flex tw:w-full tw:scroll-my-10 tw:items-center tw:gap-2 tw:rounded-control tw:px-3 tw:py-1.5 tw:text-left tw:text-sm tw:font-medium tw:text-ink-soft tw:hover:bg-hover tw:hover:text-ink tw:-outline-offset-2 tw:pointer-coarse:py-3";

/** As in the page's own menu. */
const OPENED =
  "tw:bg-accent-soft tw:font-semibold tw:text-accent-strong tw:hover:bg-accent-soft tw:hover:text-accent-strong";
const HEADING = "tw:text-xs tw:font-semibold";

/** The event's sections: those of every day, then the groups, of which the current one is open at first; and their set-up. */
export function SectionNav({ onSetUp }: { onSetUp: (part: SetupPart) => void }) {
  const { t } = useTranslation("eventOps");
  const { eventId, sectionName } = useWorkspace();
  const { top, groups, opened, overview, isArranging } = useSectionList();
  const role = overview?.me?.role;
  // Holds only the groups that were toggled or that an opened section unfolded. A group without an
  // entry follows the default at `isOpen`, so it can still open when the role arrives with the
  // overview.
  const [unfolded, setUnfolded] = useState<Partial<Record<SectionGroup, boolean>>>({});
  const [last, setLast] = useState<SectionKey | null>(null);
  // Setting state while rendering makes React render again at once, before the old folding is
  // shown. `last` is what ends this: without it each render would set state again.
  if (!isArranging && last !== opened) {
    setLast(opened);
    // The group of an opened section unfolds, and stays so when the user goes on: nothing moves under their hand.
    const around = groups.find(({ tabs }) => tabs.some((key) => key === opened));
    if (around) setUnfolded({ ...unfolded, [around.group]: true });
  }
  const list = useRef<HTMLElement>(null);
  // The links are absent while `isArranging` holds, so the effect must run again when that ends,
  // or the first section would never be scrolled to. "nearest" moves nothing if the link is in
  // sight already, and in a folded group there is no link to find.
  useEffect(
    () => void list.current?.querySelector("[aria-current]")?.scrollIntoView({ block: "nearest" }),
    [opened, isArranging],
  );

  // Can run once, because the `nav` is rendered even while its entries are absent and the ref is
  // therefore set.
  useEffect(() => fadeEdges(list.current, "bottom"), []);

  // Counts as 0 while the overview is loading or has nothing for the section.
  const needsOf = (key: SectionKey) => overview?.navigation.sections[key]?.needsAttention ?? 0;
  const linkTo = (key: SectionKey) => (
    <Link
      key={key}
      to={sectionAddress(eventId, key)}
      aria-current={key === opened ? "page" : undefined}
      aria-description={needsOf(key) ? t("tiles.generic.attention", { count: needsOf(key) }) : undefined}
      className={cn(ENTRY, key === opened && OPENED)}
    >
      <span className="tw:min-w-0 tw:grow">{sectionName(key)}</span>
      <Needs count={needsOf(key)} />
    </Link>
  );

  return (
    <>
      <nav
        ref={list}
        aria-label={t("shell.title")}
        data-walkthrough="em-sections"
        className="tw:flex tw:min-h-0 tw:flex-col tw:gap-0.5 tw:overflow-y-auto tw:overscroll-contain tw:[scrollbar-width:thin]"
      >
        {!isArranging && (
          <>
            {top.map(linkTo)}
            {groups.map(({ group, tabs, current }) => {
              // `??` lets a stored false stand, so a group that was folded by hand stays folded
              // even if it is the current one or matches the user's role. A folded group shows the
              // sum of its sections: 2 and 3 give 5.
              const isOpen = unfolded[group] ?? (current || group === role);
              return (
                <div
                  key={group}
                  data-walkthrough={current ? "em-sections-current" : undefined}
                  className="tw:mt-1.5 tw:shrink-0"
                >
                  <button
                    type="button"
                    aria-expanded={isOpen}
                    onClick={() => setUnfolded({ ...unfolded, [group]: !isOpen })}
                    className={cn(ENTRY, HEADING)}
                  >
                    <span className="tw:min-w-0 tw:grow">{t(`groups.${group}`)}</span>
                    {current && <Badge variant="silver" size="small" text={t("nav.now")} />}
                    {!isOpen && <Needs count={tabs.reduce((total, key) => total + needsOf(key), 0)} />}
                    <Caret isOpen={isOpen} />
                  </button>
                  {isOpen && <div>{tabs.map(linkTo)}</div>}
                </div>
              );
            })}
          </>
        )}
      </nav>
      {!isArranging && (
        <div className="tw:mt-2 tw:flex tw:flex-col tw:items-start tw:border-t tw:border-line tw:pt-2">
          <Button
            variant="ghost"
            size="sm"
            data-walkthrough="em-sections-more"
            startIcon={<Icon name="input-search" size={16} />}
            onClick={() => onSetUp("sections")}
          >
            {t("more.title")}
          </Button>
          <SetupMenu runsEvent={!!overview?.me?.runsEvent} hasProfile={!!overview?.me} onOpen={onSetUp} />
        </div>
      )}
    </>
  );
}

/**
 * Hidden from screen readers, as the links tell the number in their `aria-description`.
 */
const Needs = ({ count }: { count: number }) =>
  count > 0 && (
    <span aria-hidden className="tw:inline-flex">
      <CountBadge count={count} size="sm" />
    </span>
  );
