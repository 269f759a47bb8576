// Apart from `ConflictChoice`, which comes with every form: the sign-in has no query cache.
import { useQueryClient, type QueryKey } from "@tanstack/react-query";
import { useState } from "react";
import { conflictCopyOf, isVersionConflict } from "../api/failures";
import { optional, parse, type Schema } from "../api/record";
import { keepHigherVersion } from "../cache/patch";
import type { Conflict } from "./ConflictChoice";
import { claimFailure } from "./untold-failures";

/**
 * For writes without a form, and for forms where sending again at once would be wrong, as with money. A plain form
 * needs none of this.
 */
export function useConflict<Copy extends { version: number }>(of: Schema<Copy>, queryKey: QueryKey) {
  const client = useQueryClient();
  const [conflict, setConflict] = useState<Conflict>();

  function readCopy(failure: unknown): Copy | undefined {
    const sent = parse(optional(of), conflictCopyOf(failure));
    // `useWrite` has read the record again where the server sent no copy along.
    return sent
      ? client.setQueryData<Copy>(queryKey, (held) => keepHigherVersion(held, sent))
      : client.getQueryData(queryKey);
  }

  return {
    /** For `ConflictChoice`, until the user has chosen. */
    conflict,
    /** Takes a conflict, shows the newer version and offers the choices for it. False says that it was another failure. */
    hold(failure: unknown, choicesFor: (current: Copy) => Partial<Conflict>): boolean {
      const current = isVersionConflict(failure) && readCopy(failure);
      if (!current) return false;
      claimFailure(failure);
      const { loadTheirs, keepMine } = choicesFor(current);
      const choose = (run?: () => void) => () => {
        setConflict(undefined);
        run?.();
      };
      setConflict({ loadTheirs: choose(loadTheirs), keepMine: keepMine && choose(keepMine) });
      return true;
    },
  };
}
