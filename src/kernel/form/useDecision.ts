import { useEffect, useEffectEvent, useState } from "react";
import { isOutcomeUnknown, versionConflict } from "../api/failures";
import { ownChangeUnderWay } from "../cache/freshness";
import { fingerprint, ownWrites } from "./useWrite";

/** While it lasts, what changes on the page may be the user's own doing. */
const ownNewsUnderWay = (): Promise<unknown> | undefined =>
  ownWrites.size
    ? Promise.allSettled(ownWrites)
        .then(ownChangeUnderWay)
        .then(() => new Promise((drawn) => setTimeout(drawn)))
    : ownChangeUnderWay();

/**
 * For the answer to a question about a record, which follows colleagues' changes while the user reads: where they have
 * changed what the answer `restsOn`, such as a status, the first press says so and sends nothing. Other changes don't stop
 * it. After a lost answer, the same is sent again. While `restsOn` is undefined, it has yet to be read.
 */
export function useDecision<Args extends unknown[], Answer>(act: (...args: Args) => Answer, restsOn: unknown) {
  const now = restsOn === undefined ? undefined : fingerprint(restsOn);
  const [seen, setSeen] = useState<{ restsOn?: string; unanswered?: typeof act }>(() =>
    ownNewsUnderWay() ? {} : { restsOn: now },
  );
  const look = useEffectEvent(() => setSeen({ restsOn: now }));
  const isUnseen = seen.restsOn === undefined;
  useEffect(() => {
    if (isUnseen && now) void Promise.resolve(ownNewsUnderWay()).then(look);
  }, [isUnseen, now]);

  return async (...args: Args): Promise<Awaited<Answer>> => {
    const hasChanged = !isUnseen && !!now && seen.restsOn !== now;
    if (hasChanged && !seen.unanswered) {
      setSeen({ restsOn: now });
      throw versionConflict({});
    }
    const send = (hasChanged && seen.unanswered) || act;
    try {
      return await send(...args);
    } catch (failure) {
      // Once it is refused, the record shows as it is by now.
      setSeen(isOutcomeUnknown(failure) ? { restsOn: now, unanswered: send } : {});
      throw failure;
    }
  };
}
