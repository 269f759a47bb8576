/*
 * Tells a brand about the move of its Stripe account, and offers to add an account to those who
 * may. The status comes from a query of its own, and the button only calls back, so the parent
 * opens the dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { stripeAccountMoveQuery } from "./payment-method-service";

interface StripeAccountMoveNoticeProps {
  brandId: string;
  canAddAccount: boolean;
  onAddAccount: () => void;
}

export function StripeAccountMoveNotice({ brandId, canAddAccount, onAddAccount }: StripeAccountMoveNoticeProps) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod" });
  const move = useQuery(stripeAccountMoveQuery(brandId)).data;
  // Covers loading and a first load that failed as well as a brand without a move: the notice
  // stays silent in all three.
  if (!move) return null;
  // Comes first, because a switch under way needs no action: neither the button nor the
  // requirement is shown.
  if (move.status === "switching")
    return (
      <Callout role="status" iconName="tick-circle">
        {t("moveNotice.switching")}
      </Callout>
    );
  return (
    <Callout iconName={move.requiresOwnAccount ? "warning" : "info"}>
      <p className="tw:font-semibold">{t("moveNotice.title")}</p>
      <p>{t("moveNotice.body")}</p>
      {move.requiresOwnAccount && <p>{t("moveNotice.required")}</p>}
      {canAddAccount ? (
        <Button size="sm" className="tw:mt-2" onClick={onAddAccount}>
          {t("addPaymentMethod")}
        </Button>
      ) : (
        <p>{t("moveNotice.ownerOnly")}</p>
      )}
    </Callout>
  );
}
