import { useTranslation } from "react-i18next";
import { Link } from "react-router";

/** Why something that the bank is about to pay can't be marked as paid, and where its payment can be cancelled. */
export function InPaymentNote({ cancelAt }: { cancelAt?: string }) {
  const { t } = useTranslation("eventOps");
  const text = t("common.inPayment");
  return <p className="tw:text-sm tw:text-ink-soft">{cancelAt ? <Link to={cancelAt}>{text}</Link> : text}</p>;
}
