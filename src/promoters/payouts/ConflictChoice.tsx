import { useQueryClient, type QueryKey } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { conflictCopyOf, isVersionConflict, ShownFailure } from "@/kernel/api/failures";
import { optional, parse, type Schema } from "@/kernel/api/record";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { payoutErrorText } from "../commission-failures";

/**
 * A conflict over money is never settled by sending again at once, as a form would offer: what the user set out to do
 * may no longer be possible. So it is held here, with the server's copy, for `ConflictChoice`.
 */
export function useConflict<Copy>(of: Schema<Copy>, queryKey: QueryKey, canKeepEditing: (current: Copy) => boolean) {
  const client = useQueryClient();
  const [conflict, setConflict] = useState<{ current: Copy; canKeepEditing: boolean }>();
  return {
    conflict,
    settle: () => setConflict(undefined),
    /** Any other failure is thrown on, for the form to show. */
    hold(failure: unknown): void {
      if (!isVersionConflict(failure)) throw failure;
      claimFailure(failure);
      const current = parse(optional(of), conflictCopyOf(failure));
      if (!current) throw new ShownFailure(payoutErrorText(failure));
      client.setQueryData(queryKey, current);
      setConflict({ current, canKeepEditing: canKeepEditing(current) });
    },
  };
}

interface ConflictChoiceProps {
  message: string;
  conflict: { current: { version: number }; canKeepEditing: boolean };
  onSettled: () => void;
}

/** Stands in a form that has the record's `version` among its values. */
export function ConflictChoice({ message, conflict, onSettled }: ConflictChoiceProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.cancel" });
  const form = useForm();
  function settle(keepsInput: boolean) {
    if (keepsInput) form.set("version", conflict.current.version);
    else form.reset();
    onSettled();
  }
  return (
    <Callout role="alert" iconName="warning">
      <p>{message}</p>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button variant="tertiary" size="xs" onClick={() => settle(false)}>
          {t("reload")}
        </Button>
        {conflict.canKeepEditing && (
          <Button variant="tertiary" size="xs" onClick={() => settle(true)}>
            {t("keepEditing")}
          </Button>
        )}
      </div>
    </Callout>
  );
}
