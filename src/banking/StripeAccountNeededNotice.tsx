import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { useMoneyDestination } from "./useMoneyDestination";

interface Props {
  brandId: string;
  brandName: string;
  canConnectStripe?: boolean;
  className?: string;
}

/**
 * Says that a brand can't take payments yet, and leads to its payments page without leaving this one. One that is paid
 * by bank transfer needs nothing more.
 */
export function StripeAccountNeededNotice({ brandId, brandName, canConnectStripe = false, className }: Props) {
  const { t } = useTranslation("events");
  if (useMoneyDestination(brandId) !== "none") return null;
  return (
    <div data-testid="wizard-stripe-account-needed" className={className}>
      <Callout role="status" iconName="warning">
        <p className="tw:font-semibold">{t("wizard.stripeAccount.title")}</p>
        <p>
          {t("wizard.stripeAccount.body", { brand: brandName })}
          {!canConnectStripe && ` ${t("wizard.stripeAccount.ownerOnly")}`}
        </p>
        <p>{t("wizard.stripeAccount.keepOpen")}</p>
        <Button
          as="a"
          href={`/brand/${encodeURIComponent(brandId)}/payments`}
          target="_blank"
          rel="noopener"
          variant="tertiary"
          size="sm"
          className="tw:mt-2"
        >
          {t("wizard.stripeAccount.openPayments")}
        </Button>
      </Callout>
    </div>
  );
}
