/*
 * Supplies the reason field shared by the payout forms, along with the length rule that they also
 * use to disable submitting.
 */
import { useTranslation } from "react-i18next";
import { ReasonField } from "@/kernel/form/ReasonDialog";

const SHORTEST_REASON = 10;
const LONGEST_REASON = 500;

/**
 * Spaces around the text don't count: nine letters between blanks still fail.
 */
export const isReasonValid = (reason: string): boolean => reason.trim().length >= SHORTEST_REASON;

interface PayoutReasonFieldProps {
  texts: "statements.cancel" | "signOff" | "bankDetails";
  disabled: boolean;
  rows?: number;
  isFirst?: boolean;
}

/**
 * The remaining props are spread last, so a given `rows` replaces the default of 3.
 */
export function PayoutReasonField({ texts, ...field }: PayoutReasonFieldProps) {
  const { t } = useTranslation("promoterCommission");
  return (
    <ReasonField
      label={t(`${texts}.reasonLabel`)}
      hint={t(`${texts}.reasonHint`)}
      placeholder={t(`${texts}.reasonPlaceholder`)}
      rows={3}
      maxLength={LONGEST_REASON}
      required={t("errors.reasonRequired")}
      check={(reason) => !isReasonValid(reason) && t("errors.reasonRequired")}
      {...field}
    />
  );
}
