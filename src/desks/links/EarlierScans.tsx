/*
 * Lists settled scans under a door's console, a line for each: the time, then the caller's words
 * for the answer or, where none came, the code and the failure. The order is the one that useScans
 * hands over.
 */
import type { useScans } from "./useScans";

type Scans<Input extends { code: string }, Answer> = ReturnType<typeof useScans<Input, Answer>>["earlier"];

interface EarlierScansProps<Input extends { code: string }, Answer> {
  label: string;
  scans: Scans<Input, Answer>;
  timeOf: (at: string | null) => string;
  /**
   * Entries may be undefined or empty: they are dropped before the rest is joined, so a missing
   * name leaves no stray dot.
   */
  wordsOf: (answer: Answer, of: Input) => (string | undefined)[];
}

/** What became of those who were scanned before the last one. */
export function EarlierScans<Input extends { code: string }, Answer>(props: EarlierScansProps<Input, Answer>) {
  const { label, scans, timeOf, wordsOf } = props;
  if (!scans.length) return null;
  return (
    <ul aria-label={label} className="tw:text-sm tw:text-ink-soft">
      {scans.map(({ of, answer, failure, at = "" }) => (
        <li key={`${at} ${of.code}`} className="tw:py-1 tw:wrap-anywhere">
          {[timeOf(at), ...(answer ? wordsOf(answer, of) : [of.code, failure])].filter(Boolean).join(" · ")}
        </li>
      ))}
    </ul>
  );
}
