import { useQuery } from "@tanstack/react-query";
import { useRef, useState } from "react";
import { flushSync } from "react-dom";
import { conflictCopyOf, isOutcomeUnknown } from "@/kernel/api/failures";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { deskLookupQuery, DeskPassCard, type PassDeskKind } from "../transport/desk-transport";
import { useDeskTransport } from "../transport/useDeskTransport";

const PAUSE_MS = 250;
const SHORTEST = 2;

interface LookupOptions {
  offline: boolean;
  /** What was entered while nothing can be looked up; a name holds a space, a code doesn't. */
  onOffline: (text: string, isCode: boolean) => void;
}

/** Finds a pass by what is scanned or typed, and holds the one that was picked. */
export function useDeskLookup(
  eventId: string | undefined,
  kind: PassDeskKind,
  onPick: (card: DeskPassCard) => void,
  { offline, onOffline }: LookupOptions,
) {
  const transport = useDeskTransport(eventId);
  const inputRef = useRef<HTMLInputElement>(null);
  const [typed, setTypedText] = useState("");
  const latest = useRef("");
  const [entered, setEntered] = useState("");
  const [selected, setSelected] = useState<DeskPassCard>();
  const selection = useRef<DeskPassCard>(undefined);

  const text = typed.trim();
  const settled = useDebouncedValue(text, PAUSE_MS);
  const search = entered === text ? text : settled;
  const searching = !offline && text.length >= SHORTEST;
  const lookup = useQuery({
    ...deskLookupQuery(transport, kind, search),
    enabled: searching && search.length >= SHORTEST,
  });
  const matches = searching ? (lookup.data?.matches ?? []) : [];

  const focus = () => void requestAnimationFrame(() => inputRef.current?.focus());
  function setTyped(next: string): void {
    latest.current = next.trim();
    setTypedText(next);
  }
  function select(card: DeskPassCard | undefined): void {
    selection.current = card;
    setSelected(card);
  }
  function pick(card: DeskPassCard): void {
    select(card);
    setTyped("");
    onPick(card);
    focus();
  }
  function goOffline(given: string): void {
    setTyped("");
    select(undefined);
    onOffline(given, !/\s/.test(given));
    focus();
  }

  /** Scanners press Enter after each code, before any pause. */
  async function onEnter(given: string): Promise<void> {
    const wanted = given.trim();
    if (wanted.length < SHORTEST) return;
    if (offline) return goOffline(wanted);
    setTyped(given);
    setEntered(wanted);
    try {
      const { exact, matches: found } = await queryClient.fetchQuery(deskLookupQuery(transport, kind, wanted));
      const isStillWanted = latest.current === wanted;
      if (isStillWanted && found[0] && (exact || found.length === 1)) pick(found[0]);
    } catch (failure) {
      // The list shows all other failures, with a retry.
      if (isOutcomeUnknown(failure) && latest.current === wanted) goOffline(wanted);
    }
  }

  const updateSelected = (card: DeskPassCard) => selection.current?.id === card.id && select(card);

  /** A refusal brings the pass as it is by now, which then shows. */
  async function showingRefused<Answer>(request: Promise<Answer>): Promise<Answer> {
    try {
      return await request;
    } catch (cause) {
      const now = conflictCopyOf(cause);
      // Its form may be gone with that; once it is, a toast tells of the failure.
      if (now) flushSync(() => updateSelected(parse(DeskPassCard, now)));
      throw cause;
    }
  }

  return {
    typed,
    setTyped,
    onEnter,
    lookup,
    matches,
    searching,
    noMatch: searching && lookup.isSuccess && !lookup.isFetching && search === text && !matches.length,
    /** Out of sight while another is looked for, so that nobody takes its verdict for theirs. */
    selected: searching ? undefined : selected,
    /** At the time of the call: an answer may come after the desk has gone on to somebody else. */
    selectedId: () => selection.current?.id,
    pick,
    updateSelected,
    showingRefused,
    clear: () => select(undefined),
    inputRef,
    focus,
  };
}
export type DeskLookup = ReturnType<typeof useDeskLookup>;
