/*
 * Holds a search text and the options fetched for it. A change of the text starts a timer, which
 * then calls the search, and its results are transformed and stored. Timer, cleanup and search
 * share one run counter, by which an outdated answer is recognised and dropped; the request itself
 * isn't aborted.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import type { SelectOption } from "./select-options";

interface AsyncSearchOptions<Result, Option> {
  searchFn: (query: string) => Promise<readonly Result[]>;
  transformFn: (result: Result) => Option;
  minLength?: number;
  debounceMs?: number;
  onSearchComplete?: (options: Option[]) => void;
  onError?: (error: unknown) => void;
  initialQuery?: string;
}

/** Turns what the user types into options fetched from the server; only the latest query ever answers. */
export function useAsyncSearch<Result, Option extends SelectOption = SelectOption>(
  settings: AsyncSearchOptions<Result, Option>,
) {
  const { initialQuery = "", minLength = 3, debounceMs = 300 } = settings;
  const [searchValue, setSearchValue] = useState(initialQuery);
  const [lastInitial, setLastInitial] = useState(initialQuery);
  const [options, setOptions] = useState<Option[]>([]);
  const [isLoading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  // A new initialQuery replaces what was typed. React renders again at once after these calls, and
  // lastInitial keeps that from looping.
  if (lastInitial !== initialQuery) {
    setLastInitial(initialQuery);
    setSearchValue(initialQuery);
  }

  // Lets the search use the newest callbacks without depending on them, so functions written
  // inline by the caller don't restart the timer at every render.
  const latest = useRef(settings);
  useEffect(() => {
    latest.current = settings;
  });
  const run = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const supersede = useCallback(() => {
    clearTimeout(timer.current);
    return ++run.current;
  }, []);

  const search = useCallback(
    async (query: string): Promise<void> => {
      const own = supersede();
      // Even with a minLength of 0, the empty query fetches nothing.
      if (query === "" || query.length < minLength) {
        setOptions([]);
        setLoading(false);
        return;
      }
      setLoading(true);
      setError(null);
      try {
        const found = (await latest.current.searchFn(query)).map(latest.current.transformFn);
        // If run 1 answers after run 2 has begun, 1 no longer equals the counter and the result is
        // dropped.
        if (own !== run.current) return;
        setOptions(found);
        setLoading(false);
        latest.current.onSearchComplete?.(found);
      } catch (failure) {
        if (own !== run.current) return;
        setLoading(false);
        // A cancelled request ends the loading but isn't reported as an error.
        if (failure instanceof Error && failure.name === "AbortError") return;
        setError(failure instanceof Error ? failure.message : String(failure));
        latest.current.onError?.(failure);
      }
    },
    [minLength, supersede],
  );

  useEffect(() => {
    // A text that is too short clears the options without delay: by default "ab" waits 0 ms and
    // "abc" 300.
    const wait = searchValue.length < minLength ? 0 : debounceMs;
    timer.current = setTimeout(() => void search(searchValue), wait);
    return () => void supersede();
  }, [searchValue, minLength, debounceMs, search, supersede]);

  return { searchValue, options, isLoading, error, setSearchValue, search };
}
