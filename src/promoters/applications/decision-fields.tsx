import { useTranslation } from "react-i18next";
import { CheckboxField, RadioField, TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { ApprovalCommissionPicker } from "../CommissionChoiceField";
import { useTeamTenant } from "../commission/useTeamTenant";
import { LIMITS } from "./application-settings";
import type { DecisionValues } from "./decisions";

const useTexts = () => useTranslation("promoterApplications", { keyPrefix: "review" }).t;

function EmailFields({ count, label, placeholder }: { count: number; label: string; placeholder: string }) {
  const t = useTexts();
  return (
    <>
      <CheckboxField name="notifyApplicant" label={t(count > 1 ? "notifyMany" : "notify")} />
      {useForm<DecisionValues>().values.notifyApplicant && (
        <TextAreaField name="message" label={label} placeholder={placeholder} rows={2} maxLength={LIMITS.note} />
      )}
    </>
  );
}

interface ApprovalFieldsProps {
  count: number;
  /** The events that were applied for; none where they may be any of the brand's. */
  eventIds: (string | null)[];
  canApproveForBrand: boolean;
}

export function ApprovalFields({ count, eventIds, canApproveForBrand }: ApprovalFieldsProps) {
  const t = useTexts();
  const { brandId, hasCommission } = useTeamTenant();
  const form = useForm<DecisionValues>();
  const { scope } = form.values;
  const ofEvents = new Set(eventIds).size === 1 ? "scopeEvent" : "scopeEachEvent";
  return (
    <>
      {canApproveForBrand && (
        <RadioField
          name="scope"
          label={t("scopeLabel")}
          hint={t(scope === "brand" ? "scopeBrandHint" : `${ofEvents}Hint`)}
          options={[
            { value: "event", label: t(ofEvents) },
            { value: "brand", label: t("scopeBrand") },
          ]}
          // An event's own structure can't be given for the whole brand.
          onChange={() => form.set("commission", "default")}
        />
      )}
      {hasCommission && (
        <ApprovalCommissionPicker name="commission" scope={scope} eventIds={eventIds} brandId={brandId} />
      )}
      <EmailFields count={count} label={t("approveMessageLabel")} placeholder={t("messagePlaceholder")} />
    </>
  );
}

export function DeclineFields({ count }: { count: number }) {
  const t = useTexts();
  return (
    <>
      <EmailFields count={count} label={t("declineMessageLabel")} placeholder={t("declineMessagePlaceholder")} />
      <TextAreaField
        name="teamNote"
        label={t("teamNoteLabel")}
        placeholder={t("teamNotePlaceholder")}
        rows={2}
        maxLength={LIMITS.note}
      />
    </>
  );
}
