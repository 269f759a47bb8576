/*
 * Collects a quantity and a reason for one kind of allowance and sends them as one request. The
 * request key is made once for each mounted dialog, and that ties repeated sends together.
 */
import { useState } from "react";
import type { AllowanceItem } from "@/artists/advancing";
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { newRequestKey } from "@/kernel/api/request-key";
import { FormDialog } from "@/kernel/form/FormDialog";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { useAskForMore } from "./useAdvancePortalActions";

/**
 * Allowances renders the laterDialog wrapper and gives these to it, isOpen among them.
 */
interface AskDialogProps {
  isOpen: boolean;
  token: string;
  kind: string;
  items: readonly AllowanceItem[];
  onClose: () => void;
}

/** Asks the event team for more of one allowance. */
export function AskDialog({ token, kind, items, onClose }: AskDialogProps) {
  const { t, askedLabel } = useAdvancePlanLabels();
  // The initialiser runs on the first render alone, so a second press of Send carries the same
  // key. If 3 was stored but the answer got lost, sending 4 afterwards doesn't add a second
  // request.
  const [key] = useState(newRequestKey);
  const ask = useAskForMore(token);
  // One message serves an empty field, an unreadable 1.5 and a 0 that is below 1. As the field is
  // required, onSubmit can assert that quantity isn't null.
  const problem = t("portal.asks.howManyError");
  return (
    <FormDialog
      size="sm"
      title={t("portal.asks.title", { kind: askedLabel(kind, items) })}
      submitLabel={t("portal.asks.send")}
      draftName={false}
      initialValues={{ quantity: 1 as number | null, reason: "" }}
      onSubmit={({ quantity, reason }) => ask({ kind, quantity: quantity!, reason: reason.trim(), request_key: key })}
      onClose={onClose}
    >
      <NumberField
        name="quantity"
        label={t("portal.asks.howMany")}
        required={problem}
        unreadable={problem}
        check={(quantity) => quantity < 1 && problem}
        className="tw:[&_div:has(>input)]:w-28"
      />
      <TextAreaField name="reason" rows={3} label={t("portal.asks.why")} hint={t("portal.asks.whyHint")} />
    </FormDialog>
  );
}
