/*
 * Lets the user go from the open event to another, by a button or by Ctrl+K or Cmd+K. The outer
 * component knows only whether the dialog is open; the search inside keeps the typed text, the
 * marked row and the number of pages shown. Focus stays in the text field while the arrow keys and
 * the pointer move one shared mark over the rows. Choosing a row closes the dialog, then navigates
 * unless that event is already open.
 */
import { useEffect, useId, useState, type KeyboardEvent as KeyEvent, type ReactNode, type UIEvent } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { useFormat } from "../../format/useFormat";
import { isComposingKey } from "@/kit/browser/composing";
import { formatAddress } from "@/kit/values/Address";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { ModalLayer } from "@/kit/dialogs/ModalLayer";
import { useListedEvents } from "../../events/event-list";
import type { EventListItem } from "../../events/event-list-item";
import { markEventSwitcherClosed, markEventSwitcherOpen } from "../../events/event-switcher";
import { visibleItems } from "../navigation/nav-item";
import { useFrameNavigation } from "../navigation/navigation";
import { findEvents, switchedPath, workspaceSectionIn } from "./event-switch";
import { SectionPicture } from "./SectionPicture";

/**
 * Rows shown at first, and added each time the list is scrolled near its end.
 */
const PAGE_SIZE = 50;
/**
 * Adding starts this far before the end, so that new rows are there before the user reaches it.
 */
const REVEAL_WITHIN_PX = 500;

/**
 * Decides only which hint is shown; the shortcut takes either modifier key on any platform.
 */
const isMac = () => /mac/i.test(navigator.platform);

/** The open event's name, which leads to the same page of another event. */
export function EventSwitcher({ eventId, children }: { eventId: string; children: ReactNode }) {
  const { t } = useTranslation(["common", "nav"]);
  const [isOpen, setIsOpen] = useState(false);

  useEffect(() => {
    // The cleanup marks the switcher closed when the dialog closes, and also when the component
    // unmounts with the dialog still open.
    if (!isOpen) return undefined;
    markEventSwitcherOpen();
    return markEventSwitcherClosed;
  }, [isOpen]);

  // Listens on the window in the bubbling phase, so handlers nearer to the focused element run
  // first and their preventDefault can be seen here.
  useEffect(() => {
    function openByKey(event: KeyboardEvent) {
      // An editor may have taken the keys for itself, and a dialog is not left behind unasked.
      if (event.key !== "k" || !(event.metaKey || event.ctrlKey) || event.defaultPrevented) return;
      if (document.body.classList.contains("modal-open")) return;
      // Some browsers use this shortcut for their own search field, which would otherwise take the
      // focus.
      event.preventDefault();
      setIsOpen(true);
    }
    window.addEventListener("keydown", openByKey);
    return () => window.removeEventListener("keydown", openByKey);
  }, []);

  return (
    <>
      <button
        type="button"
        aria-haspopup="dialog"
        title={t(isMac() ? "switchEventsHintMac" : "switchEventsHintOther")}
        onClick={() => setIsOpen(true)}
        className="tw:flex tw:h-10 tw:min-w-0 tw:items-center tw:gap-2 tw:rounded-control tw:px-1.5 tw:transition-colors tw:hover:bg-hover"
      >
        {children}
        <Icon name="sorting-arrows" size={14} className="tw:text-ink-faint" />
      </button>
      <ModalLayer
        isOpen={isOpen}
        onClose={() => setIsOpen(false)}
        aria-label={t("nav:switchEvent")}
        className="tw:flex tw:items-start tw:justify-center tw:px-3 tw:pt-[10dvh]"
      >
        <EventSearch eventId={eventId} onChosen={() => setIsOpen(false)} />
      </ModalLayer>
    </>
  );
}

function EventSearch({ eventId, onChosen }: { eventId: string; onChosen: () => void }) {
  const { t } = useTranslation(["common", "events"]);
  const { events, fullReady, failed } = useListedEvents();
  const { groups } = useFrameNavigation();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const format = useFormat();
  const listId = useId();
  const [search, setSearch] = useState("");
  const [marked, setMarked] = useState(0);
  const [pages, setPages] = useState(1);
  // All events are searched and only the result is cut, so a match counts however late it sorts.
  // Of 120 matches, one page shows 50, two show 100 and three show 120.
  const found = findEvents(events, search).slice(0, pages * PAGE_SIZE);
  // Built like the ids of the rows below, so it names the marked row both to assistive technology
  // and to the scrolling effect. The two patterns must stay alike.
  const markedId = `${listId}-${marked}`;
  useEffect(() => void document.getElementById(markedId)?.scrollIntoView({ block: "nearest" }), [markedId]);

  function choose(event: EventListItem | undefined) {
    // Enter on an empty result passes undefined, which leaves the dialog open.
    if (!event) return;
    onChosen();
    const page = visibleItems(groups.flatMap(({ items }) => items)).findLast((item) => item.active);
    // Undefined if the open event isn't in the list, and then its role counts as undefined in the
    // comparison of rights.
    const from = events.find(({ id }) => id === eventId);
    // From /event/12/management/guests/7 the first choice gives /event/12/management/guests,
    // without the record that belongs to event 12. Elsewhere the last active menu item is taken,
    // the deepest where a page and its parent are both active, and failing that the path as it is.
    const path = workspaceSectionIn(pathname) ?? page?.href ?? pathname;
    if (event.id !== eventId) void navigate(switchedPath(path, from, event));
  }

  function revealMore({ currentTarget: list }: UIEvent) {
    const isNearEnd = list.scrollHeight - list.scrollTop - list.clientHeight < REVEAL_WITHIN_PX;
    // A full last page means there may be more. With 73 matches, two pages hold 73 rows instead of
    // 100, so the count stops growing.
    if (isNearEnd && found.length === pages * PAGE_SIZE) setPages(pages + 1);
  }

  function moveByKey(press: KeyEvent) {
    // Undefined for other keys, so past the next check a missing step means Enter.
    const step = { ArrowDown: 1, ArrowUp: -1 }[press.key];
    // While an input method composes text, Enter and the arrows belong to it. Keys not handled
    // here keep their usual effect in the text field.
    if (isComposingKey(press) || (!step && press.key !== "Enter")) return;
    press.preventDefault();
    // Adding the length before the remainder wraps the mark at both ends: among 5 rows, down from
    // 4 gives 10 % 5 = 0, and up from 0 gives 4 % 5 = 4. An empty result is left out, since a
    // remainder by zero is NaN.
    if (!step) choose(found[marked]);
    else if (found.length) setMarked((marked + step + found.length) % found.length);
  }

  // Events already listed can be searched while the full list is loading. The message below them
  // puts a failure before loading and loading before an empty result, so an incomplete list isn't
  // reported as having no match.
  return (
    <div className="tw:flex tw:max-h-[min(520px,80dvh)] tw:w-140 tw:min-w-0 tw:flex-col tw:overflow-hidden tw:rounded-panel tw:bg-surface tw:shadow-modal">
      <label className="tw:flex tw:items-center tw:gap-3 tw:border-b tw:border-line tw:px-5 tw:text-ink-faint">
        <Icon name="input-search" size={18} />
        <input
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for it, perhaps while typing in a panel
          autoFocus
          role="combobox"
          aria-expanded
          aria-controls={listId}
          aria-activedescendant={found.length ? markedId : undefined}
          aria-label={t("searchEventsPlaceholder")}
          placeholder={t("events:searchEventPlaceholder")}
          value={search}
          onChange={({ target }) => {
            // New text brings new rows, so mark, page count and scroll position all start over. A
            // mark kept from a longer result could point past the end of a shorter one.
            setSearch(target.value);
            setMarked(0);
            setPages(1);
            document.getElementById(listId)?.scrollTo({ top: 0 });
          }}
          onKeyDown={moveByKey}
          className="tw:h-13 tw:min-w-0 tw:grow tw:text-lg tw:text-ink tw:outline-none"
        />
      </label>
      <div
        id={listId}
        role="listbox"
        aria-label={t("events")}
        onScroll={revealMore}
        className="tw:overflow-y-auto tw:p-2 tw:empty:hidden"
      >
        {found.map((event, index) => (
          <button
            key={event.id}
            id={`${listId}-${index}`}
            type="button"
            role="option"
            tabIndex={-1}
            aria-selected={index === marked}
            onPointerMove={() => setMarked(index)}
            onClick={() => choose(event)}
            className={cn(
              "tw:flex tw:w-full tw:items-center tw:gap-3 tw:rounded-control tw:px-3 tw:py-2 tw:text-left",
              index === marked && "tw:bg-hover",
            )}
          >
            <SectionPicture isEvent name={event.displayName} imageURL={event.imageURL} />
            <span className="tw:grid tw:min-w-0 tw:grow">
              <span className="tw:truncate tw:font-medium">{event.displayName}</span>
              <span className="tw:truncate tw:text-xs tw:text-ink-faint">
                {[
                  format.venueTime(event.startDate, { fallback: "" }),
                  event.owner.displayName,
                  event.isOnlineEvent ? t("nav:onlineEvent") : formatAddress(event.venue ?? {}),
                  t("nav:eventId", { id: event.id }),
                ]
                  .filter(Boolean)
                  .join(" · ")}
              </span>
            </span>
            {event.id === eventId && <Icon name="check" className="tw:text-accent" />}
          </button>
        ))}
      </div>
      <output className="tw:px-5 tw:py-4 tw:text-center tw:text-sm tw:text-ink-faint tw:empty:hidden">
        {failed
          ? t("refreshFailed")
          : !fullReady
            ? t("events:loadingFullEventList")
            : !found.length && t("noEventsFoundMatching")}
      </output>
    </div>
  );
}
