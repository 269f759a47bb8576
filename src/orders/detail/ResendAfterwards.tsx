import { useTranslation } from "react-i18next";

/** Nobody is sent their tickets anew because they get another type, time slot or seat. */
export function ResendAfterwards() {
  const { t } = useTranslation("orders");
  return <p className="tw:text-sm tw:text-ink-soft">{t("modal.ticketBulkUpdate.resendAfterwards")}</p>;
}
