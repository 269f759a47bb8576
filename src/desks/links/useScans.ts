import { useState } from "react";
import { claimFailure } from "@/kernel/form/untold-failures";
import { fingerprint } from "@/kernel/form/useWrite";

interface Scan<Input, Answer> {
  of: Input;
  answer?: Answer;
  /** Why none came. */
  failure?: string;
  /** When it was answered, or failed. */
  at?: string;
}

const SHOWN = 6;

/**
 * The codes that are scanned at a door, where nobody waits for the answer to the one before. `last` is the last code, with
 * its answer once that is there; `earlier` are the others, the last answered first.
 */
export function useScans<Input extends { code: string }, Answer>(
  send: (input: Input) => Promise<Answer>,
  otherFailure: string,
) {
  const [typed, setTyped] = useState("");
  const [scans, setScans] = useState<Scan<Input, Answer>[]>([]);

  function settle(scan: Scan<Input, Answer>, outcome: Pick<Scan<Input, Answer>, "answer" | "failure">): void {
    const settled = { of: scan.of, ...outcome, at: new Date().toISOString() };
    setScans((all) => all.filter((each) => each !== scan).toSpliced(all[0] === scan ? 0 : 1, 0, settled));
  }

  async function enter(of: Input): Promise<void> {
    if (!of.code) return;
    const isSame = (each: Scan<Input, Answer>) => !each.answer && fingerprint(each.of) === fingerprint(of);
    // Some scanners end with two Enters.
    const underway = scans.find((each) => isSame(each) && !each.failure);
    const scan = underway ?? { of };
    setScans((all) => [scan, ...all.filter((each, place) => !isSame(each) && (!each.at || place < SHOWN))]);
    if (underway) return;
    try {
      settle(scan, { answer: await send(of) });
      // The next code may be on its way in.
      setTyped((now) => (now.trim() === of.code ? "" : now));
    } catch (cause) {
      settle(scan, { failure: claimFailure(cause) ?? otherFailure });
    }
  }

  const [last, ...others] = scans;
  return { typed, setTyped, enter, settle, last, earlier: others.filter(({ at }) => at) };
}
