import { useTranslation } from "react-i18next";
import { MessagingHubLayout } from "../MessagingHubLayout";

export function OverviewPage() {
  const { t } = useTranslation("messaging");
  return <MessagingHubLayout title={t("title")} subtitle={t("subtitle")} />;
}
