import { useQuery, type QueryKey, type UseQueryOptions } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { keepAnswer } from "@/kernel/cache/patch";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";

const HOUR_MS = 60 * 60 * 1000;

interface WorkOptions<Work, Key extends QueryKey, FoundKey extends QueryKey> {
  /** What the work is about: where it changes, the search starts afresh. */
  scope: string;
  isEnabled?: boolean;
  /** Finds the work that somebody has started before, also after a reload. */
  found: UseQueryOptions<Work | null, Error, Work | null, FoundKey>;
  read: (id: string) => UseQueryOptions<Work, Error, Work, Key>;
  isBusy: (work: Work) => boolean;
  onEnded?: () => void;
}

/** Follows what the server does in the background, whoever has started it, until the user has put its outcome away. */
export function useBackgroundWork<Work extends { id: string }, Key extends QueryKey, FoundKey extends QueryKey>(
  options: WorkOptions<Work, Key, FoundKey>,
) {
  const { scope, isEnabled = true, found: search, read, isBusy, onEnded } = options;
  const fresh = { scope, id: "", dismissed: "", isEarlier: false };
  const [state, setState] = useState(fresh);
  if (state.scope !== scope) setState(fresh);

  const found = useQuery({ ...search, enabled: isEnabled && !state.id });
  // What an earlier search has found may be long over, and put away.
  const foundWork = found.isFetching ? null : found.data;
  const id = state.id || foundWork?.id || "";
  if (foundWork && id !== state.id && state.scope === scope) setState({ ...state, id, isEarlier: !isBusy(foundWork) });

  const followed = usePolledQuery({ ...read(id), enabled: isEnabled && !!id }, { isBusy, every: 1500, limit: HOUR_MS });
  const work = followed.data ?? (foundWork?.id === id ? foundWork : null);

  const isGoing = !!work && isBusy(work);
  const seenGoing = useRef("");
  const tellEnd = useEffectEvent(() => onEnded?.());
  useEffect(() => {
    if (isGoing) seenGoing.current = id;
    else if (work && seenGoing.current === id) {
      seenGoing.current = "";
      tellEnd();
    }
  }, [isGoing, work, id]);

  return {
    work: id === state.dismissed ? null : work,
    isGoing,
    /** It was over before the user came to the page. */
    isEarlier: state.isEarlier,
    isSearching: found.isFetching,
    /** Follows this one from now on, unless the user has gone on to something else since. */
    async follow(next: Work, ofScope = scope) {
      await keepAnswer(read(next.id).queryKey, next);
      setState((now) => (now.scope === ofScope ? { ...now, id: next.id, dismissed: "", isEarlier: false } : now));
    },
    /** Nobody knows what became of it: looks again for what there is. */
    searchAgain() {
      setState((now) => ({ ...now, id: "" }));
      void found.refetch();
    },
    dismiss: () => setState((now) => ({ ...now, dismissed: now.id })),
  };
}
