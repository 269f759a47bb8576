import { useQueryClient, type QueryKey } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { conflictCopyOf, isVersionConflict } from "../api/failures";
import { optional, parse, type Schema } from "../api/record";
import { keepHigherVersion } from "../cache/patch";
import { claimFailure } from "./untold-failures";

/** What the user can do about a write that somebody else's got ahead of. */
export interface Conflict {
  loadTheirs: () => void;
  /** Missing where the change can't be made to the newer version. */
  keepMine?: () => void;
}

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

export interface ConflictTexts {
  message?: string;
  loadTheirs?: string;
  keepMine?: string;
}

/** Says that somebody else was first, and offers their version or one's own change on top of it. */
export function ConflictChoice({ conflict, texts = {} }: { conflict: Conflict; texts?: ConflictTexts }) {
  const { t } = useTranslation();
  return (
    <Callout role="alert" iconName="warning">
      <p>{texts.message ?? t("form.conflict")}</p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button variant="tertiary" size="xs" onClick={conflict.loadTheirs}>
          {texts.loadTheirs ?? t("form.loadTheirs")}
        </Button>
        {conflict.keepMine && (
          <Button variant="tertiary" size="xs" onClick={conflict.keepMine}>
            {texts.keepMine ?? t("form.keepMine")}
          </Button>
        )}
      </div>
    </Callout>
  );
}
