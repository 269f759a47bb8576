/*
 * Picks one of the brand's payment methods to show in a collapsible card: the one flagged as
 * default, or the first in the list when none is flagged. The list passes through LoadState, which
 * also gets the text for an empty list. That text depends on a second reading, the brand's money
 * destination. The link below leads to the page of all methods, whatever the list holds.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { LoadState } from "@/kit/status/LoadState";
import { brandEditAnchors } from "@/kit/walkthrough/definitions/brands";
import { paymentMethodsQuery } from "./payment-methods/payment-method-service";
import { PaymentMethodCard } from "./payment-methods/PaymentMethodCard";
import { useMoneyDestination } from "./useMoneyDestination";

/** The method that a brand's new events take payments with, and the way to the others. */
export function BrandPaymentMethodSection({ brandId }: { brandId: string }) {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod" });
  const methods = useQuery(paymentMethodsQuery(brandId));
  const destination = useMoneyDestination(brandId);
  // False for a destination other than these two, and the key then falls back to
  // `methodsTable.emptyMessage`. With "vault" it becomes `methodsTable.toVaultMessage`.
  const unset = (destination === "vault" && "toVaultMessage") || (destination === "bank" && "toBankMessage");
  return (
    <CollapsibleCard
      title={t("methodsTable.method")}
      icon="payments"
      closed
      data-walkthrough={brandEditAnchors.paymentMethod}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <LoadState
          of={methods}
          empty={<p className="tw:text-sm tw:text-ink-soft">{t(`methodsTable.${unset || "emptyMessage"}`)}</p>}
        >
          {(all) => <PaymentMethodCard method={all.find(({ isDefault }) => isDefault) ?? all[0]} />}
        </LoadState>
        <Button as={Link} to={`/brand/${brandId}/payments`} variant="tertiary" className="tw:self-start">
          {t("managePaymentMethods")}
        </Button>
      </div>
    </CollapsibleCard>
  );
}
