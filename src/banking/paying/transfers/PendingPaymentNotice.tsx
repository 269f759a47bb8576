/*
 * Warns about a payment that is still under way, or asks for verification where the pending
 * payment can't be shown without it. The one button opens the payment or starts the verification
 * accordingly.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { usePendingPayment } from "../pending-payment";
import { recipientLabel } from "../payment-rules";
import type { Transfer } from "./transfer-service";

interface Props {
  brandId: string;
  /** The list is read more often, so it is the first to know that the payment is settled. */
  listed: readonly Transfer[];
  onOpen: (transferId: string) => void;
}

export function PendingPaymentNotice({ brandId, listed, onOpen }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "transfers.pending" });
  const { query, verify } = usePendingPayment(brandId);
  const { action, needsVerification } = query.data ?? {};
  // A payment that isn't in the list yet counts as unsettled, so the notice stays until the list
  // shows it with a status other than PROCESSING.
  const isSettled = listed.some(({ id, status }) => id === action?.transferId && status !== "PROCESSING");
  // Without an action only the need to verify counts, so nothing shows while the query has no
  // data.
  if (action ? isSettled : !needsVerification) return null;
  return (
    <Callout iconName="warning">
      <p>{action ? t("body", { name: recipientLabel(action.recipientName) }) : t("verifyBody")}</p>
      <Button
        variant="tertiary"
        className="tw:mt-2"
        isLoading={verify.isPending}
        onClick={() => (action ? onOpen(action.transferId) : verify.start())}
      >
        {t(action ? "check" : "verify")}
      </Button>
    </Callout>
  );
}
