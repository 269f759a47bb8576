import { useEffect, useEffectEvent, useState } from "react";

interface Outcome<Data> {
  asked: string;
  data?: Data;
  failure?: unknown;
}

/**
 * Asks the platform about a link's token: once for each `subject`, and not while that is false. It goes round the query
 * cache on purpose, which would write the answer to disk and ask again whenever the window is looked at.
 */
export function useLinkCheck<Data>(subject: string | false, ask: () => Promise<Data>) {
  const [tries, setTries] = useState(0);
  const [outcome, setOutcome] = useState<Outcome<Data>>();
  const asked = subject !== false && `${tries} ${subject}`;
  const askNow = useEffectEvent(ask);

  useEffect(() => {
    if (!asked) return undefined;
    let isCurrent = true;
    askNow().then(
      (data) => isCurrent && setOutcome({ asked, data }),
      (failure: unknown) => isCurrent && setOutcome({ asked, failure }),
    );
    return () => void (isCurrent = false);
  }, [asked]);

  const current = outcome?.asked === asked ? outcome : undefined;
  return { isPending: !current, data: current?.data, failure: current?.failure, retry: () => setTries(tries + 1) };
}
